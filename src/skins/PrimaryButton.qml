// The one thing that this screen is for.
ActionButton {}

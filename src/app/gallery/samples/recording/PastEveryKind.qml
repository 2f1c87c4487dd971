PastBoard { prepare: past => past.openEverything(33) }

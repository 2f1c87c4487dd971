MoveClass { beginning: 1 }

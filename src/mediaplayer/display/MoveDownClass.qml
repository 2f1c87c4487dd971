MoveClass { beginning: -1 }

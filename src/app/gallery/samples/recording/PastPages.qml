PastBoard { prepare: past => past.openLesson(184) }

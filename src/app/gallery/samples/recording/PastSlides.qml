PastBoard { prepare: past => past.openLesson(150) }

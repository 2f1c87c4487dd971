Lesson { prepare: board => board.everyKind() }

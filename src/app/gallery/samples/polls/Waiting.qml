Question { prepare: poll => poll.wait() }

PastBoard { prepare: past => past.openOlderSlides(37) }

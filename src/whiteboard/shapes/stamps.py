"""Takes the pictures of the stamps and of the hand cursor out of the colour emoji font: FONT FOLDER."""
import pathlib
import sys

from fontTools.ttLib import TTFont

STAMPS = {
    "winkSmiley": 0x1F609,
    "smileSmiley": 0x1F642,
    "bigSmileSmiley": 0x1F603,
    "tongueSmiley": 0x1F61B,
    "shockedSmiley": 0x1F631,
    "thinkSmiley": 0x1F914,
    "sadSmiley": 0x1F641,
    "roundEyeSmiley": 0x1F633,
    "wavyLipSmiley": 0x1F616,
    "goggleSmiley": 0x1F60E,
    "angrySmiley": 0x1F620,
    "weepingSmiley": 0x1F62D,
    "starSmiley": 0x2B50,
    "thumbUpSmiley": 0x1F44D,
    "thumbDownSmiley": 0x1F44E,
    "clapSmiley": 0x1F44F,
    "hand": 0x270B,
}

font = TTFont(sys.argv[1], lazy=True)
glyphs = font.getBestCmap()
pictures = font["CBDT"].strikeData[0]
for name, character in STAMPS.items():
    pathlib.Path(sys.argv[2], name + ".png").write_bytes(pictures[glyphs[character]].imageData)

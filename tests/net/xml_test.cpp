/*
 * Feeds small documents to XmlNode::read and checks what can be asked of the result. A failed read
 * gives a value that tests false, while a missing child gives an empty node and a missing
 * attribute a default, so lookups can be chained without checks in between.
 */
#include "net/xml.h"

#include <gtest/gtest.h>

TEST(Xml, readsWhatIsThereAndGivesNothingForTheRest)
{
    const auto root = XmlNode::read("<r st='ok'><a>x<b>y</b></a><!-- no --><a n='2'/><c><d>deep</d></c></r>");
    ASSERT_TRUE(root);
    EXPECT_EQ(root->attribute("st"), "ok");
    EXPECT_EQ(root->child("a").text(), "xy");
    EXPECT_EQ(root->children("a").size(), 2u);
    // Two a and one c make three: the comment is no child.
    EXPECT_EQ(root->children().size(), 3u);
    EXPECT_EQ(root->descendant("d").text(), "deep");
    const XmlNode missing = root->child("none").child("deeper");
    EXPECT_FALSE(missing);
    EXPECT_EQ(missing.text(), "");
    EXPECT_EQ(missing.attribute("a", "?"), "?");
}

TEST(Xml, refusesWhatIsNoDocumentAndFetchesNoEntities)
{
    for (const char* text : {"", "not found", "<a><b></a>", "{\"a\":1}"})
        EXPECT_FALSE(XmlNode::read(text)) << text;
    const auto root = XmlNode::read("<!DOCTYPE r [<!ENTITY x SYSTEM 'file:///etc/hostname'>]><r>&x;</r>");
    ASSERT_TRUE(root);
    EXPECT_EQ(root->text(), "&x;");
}

TEST(Xml, readsLettersAsTheDocumentSays)
{
    const QString text = QStringLiteral("\u201CTr\u00E8s bien\u201D");
    // In Windows-1252 the bytes 93, E8 and 94 are the opening quote, è and the closing quote. They
    // are invalid as UTF-8, so the second document, which names no encoding, needs a fallback.
    for (const QByteArray& document :
         {QByteArray("<?xml version=\"1.0\" encoding='Windows-1252'?><r>\x93Tr\xE8s bien\x94</r>"),
          QByteArray("<?xml version=\"1.0\"?><r>\x93Tr\xE8s bien\x94</r>"), // the header of the answer does
          QByteArray("<?xml version=\"1.0\" encoding=\"nobody-knows-it\"?><r>" + text.toUtf8() + "</r>"),
          QByteArray("<?xml version=\"1.0\" encoding=\"UTF-8\"?><r>" + text.toUtf8() + "</r>")})
        EXPECT_EQ(XmlNode::read(document).value_or(XmlNode()).text(), text) << document.constData();
}

TEST(Xml, standsDeepNesting)
{
    // Recursion by level could exhaust the stack here, in reading, in text() or when the tree is
    // destroyed.
    const int depth = 200'000;
    QByteArray text;
    for (int i = 0; i < depth; ++i)
        text += "<a>";
    text += "x";
    for (int i = 0; i < depth; ++i)
        text += "</a>";
    const auto root = XmlNode::read(text);
    ASSERT_TRUE(root);
    EXPECT_EQ(root->text(), "x");
}

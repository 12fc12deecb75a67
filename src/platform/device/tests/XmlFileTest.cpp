/*
 * Saves text that XML forbids and compares it after loading.
 */
#include "XmlFile.h"
#include <gtest/gtest.h>

TEST(XmlFile, Replaces_characters_that_XML_does_not_allow)
{
    pugi::xml_document document = NewXmlFile();
    // The surrogate ED A0 80 becomes three replacement characters, one per byte; "<&#1;" is plain
    // text and comes back unchanged.
    document.append_child("message").append_attribute("text") = "caf\xc3\xa9 \xff\xc3 \x01\n<&#1; \xed\xa0\x80";
    ASSERT_TRUE(SaveXmlFile(document, "/tmp/received.xml"));
    pugi::xml_document again;
    ASSERT_TRUE(again.load_file("/tmp/received.xml"));
    EXPECT_STREQ(again.child("message").attribute("text").value(),
                 "caf\u00e9 \ufffd\ufffd \ufffd\n<&#1; \ufffd\ufffd\ufffd");
}

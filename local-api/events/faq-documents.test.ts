/*
 * Makes a PDF and a Word file in memory with the same question and answer, and checks that textOf
 * and questionsIn turn both into the same single entry.
 */
import { strToU8, zipSync } from "fflate";
import { PDFDocument } from "pdf-lib";
import { expect, test } from "vitest";
import { questionsIn, textOf } from "./faq-documents.ts";

async function pdf() {
  const document = await PDFDocument.create();
  document.addPage().drawText("Can I camp?\nYes, tents & vans.", { x: 50, y: 700 });
  return document.save();
}

/**
 * XML needs the ampersand escaped, so the plain one expected below shows that entities are
 * decoded.
 */
const paragraphs = ["Can I camp?", "Yes, tents &amp; vans."].map((text) => `<w:p><w:r><w:t>${text}</w:t></w:r></w:p>`);
const word = () => zipSync({ "word/document.xml": strToU8(paragraphs.join("")) });

test.each([
  ["guide.pdf", pdf],
  ["guide.docx", word],
])("the questions of %s are read", async (name, bytesOf) => {
  const text = await textOf(new File([new Uint8Array(await bytesOf())], name));
  expect(questionsIn(text)).toEqual([{ title: "Can I camp?", content: "Yes, tents & vans." }]);
});

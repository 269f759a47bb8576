import { strFromU8, unzipSync } from "fflate";

const ENTITIES: Record<string, string> = { amp: "&", lt: "<", gt: ">", quot: '"', apos: "'" };

/** A Word, PDF or text file's text. Pictures need the real platform. */
export async function textOf(file: File): Promise<string> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  if (/\.pdf$/i.test(file.name)) return (await (await import("unpdf")).extractText(bytes)).text.join("\n");
  if (!/\.docx$/i.test(file.name)) return new TextDecoder("utf-8", { fatal: true }).decode(bytes);
  const [body] = Object.values(unzipSync(bytes, { filter: ({ name }) => name === "word/document.xml" }));
  return strFromU8(body!)
    .replaceAll("</w:p>", "\n")
    .replaceAll(/<[^>]*>/g, "")
    .replaceAll(/&(\w+);/g, (whole, name: string) => ENTITIES[name] ?? whole);
}

/** A line that starts with "Q:" or ends in a question mark is a question; what follows is its answer. */
export function questionsIn(text: string): { title: string; content: string }[] {
  const found: { title: string; content: string }[] = [];
  for (const line of text.split("\n").map((each) => each.trim())) {
    const last = found.at(-1);
    if (/^Q:/i.test(line) || (line.endsWith("?") && !/^A:/i.test(line)))
      found.push({ title: line.replace(/^(Q:|#+|\d+\.)\s*/i, ""), content: "" });
    else if (last) last.content = `${last.content}\n${line.replace(/^A:\s*/i, "")}`.trim();
  }
  return found.filter(({ content }) => content);
}

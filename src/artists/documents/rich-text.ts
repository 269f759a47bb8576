/**
 * Splits a text into blocks in one pass over its trimmed lines, with at most one paragraph and one
 * list open. Plain lines gather until a blank line, rule, heading or list item flushes them, while
 * a list is pushed at its first item and filled in place. Indentation is lost, so nested lists
 * come out flat.
 */
export type RichTextBlock =
  | { kind: "paragraph"; text: string }
  | { kind: "heading"; level: number; text: string }
  | { kind: "list"; ordered: boolean; items: string[] }
  | { kind: "rule" };

/**
 * The same mark three times or more. `- - -` matches BULLET too, so this pattern has to be tested
 * before the items.
 */
const RULE = /^([-*_])(\s*\1){2,}$/;
const HEADING = /^(#{1,6})\s+(.*)$/;
const BULLET = /^[-*•+]\s+(.*)$/;
const NUMBERED = /^\d+[.)]\s+(.*)$/;

/** The paragraphs, headings and lists of a text in the manner of Markdown. */
export function parseRichTextBlocks(text: string): RichTextBlock[] {
  const blocks: RichTextBlock[] = [];
  let paragraph: string[] = [];
  let list: Extract<RichTextBlock, { kind: "list" }> | undefined;

  function flush(): void {
    const joined = paragraph.join(" ").trim();
    if (joined) blocks.push({ kind: "paragraph", text: joined });
    paragraph = [];
  }
  for (const line of text
    .replaceAll("\r\n", "\n")
    .split("\n")
    .map((each) => each.trim())) {
    const [, marks = "", heading = ""] = HEADING.exec(line) ?? [];
    const bullet = BULLET.exec(line)?.[1];
    const item = bullet ?? NUMBERED.exec(line)?.[1];
    const isBreak = !line || RULE.test(line) || !!marks;
    if (isBreak || item === undefined) list = undefined;
    if (isBreak || item !== undefined) flush();
    if (RULE.test(line)) blocks.push({ kind: "rule" });
    else if (marks) blocks.push({ kind: "heading", level: marks.length, text: heading });
    else if (item !== undefined) {
      const ordered = bullet === undefined;
      // An undefined `list` equals neither value of `ordered`, so this opens the first list as
      // well as one of the other sort.
      if (list?.ordered !== ordered) blocks.push((list = { kind: "list", ordered, items: [] }));
      list.items.push(item);
    } else if (line) paragraph.push(line);
  }
  flush();
  return blocks;
}

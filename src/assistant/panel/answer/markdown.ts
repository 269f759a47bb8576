// The little Markdown that answers are written in. Whatever fits no form stays plain text.
import { toOwnPath, toWebAddress } from "@/kit/values/web-address";

export interface Block {
  kind: "heading" | "list" | "table" | "line";
  /** Its lines, as written. */
  source: string;
}

export const HEADING = /^(#{1,6})\s+(.*)$/;
export const BULLET = /^ *[-*]\s+(.*)$/;

export const cellsOf = (row: string): string[] =>
  row
    .trim()
    .replaceAll(/^\||(?<!\\)\|$/g, "")
    .split(/(?<!\\)\|/)
    .map((cell) => cell.trim().replaceAll("\\|", "|"));

const isRow = (line: string) => line.trimStart().startsWith("|");
const isSeparator = (line = "") => line.includes("|") && cellsOf(line).every((cell) => /^:?-+:?$/.test(cell));

export function blocksOf(text: string): Block[] {
  const blocks: Block[] = [];
  const lines = text.split(/\r?\n/);
  for (const [index, source] of lines.entries()) {
    const last = blocks.at(-1);
    const isTable = isRow(source) && (last?.kind === "table" || isSeparator(lines[index + 1]));
    const kind = HEADING.test(source) ? "heading" : BULLET.test(source) ? "list" : isTable ? "table" : "line";
    if (last?.kind === kind && (kind === "list" || kind === "table")) last.source += `\n${source}`;
    else blocks.push({ kind, source });
  }
  return blocks;
}

/** Splitting at it leaves text at the even places and tokens at the odd ones. */
export const INLINE_TOKEN = /(\[[^\]\n]+?\]\([^)\s]+?\)|\*\*[^*\n]+\*\*|`[^`\n]+`|\*[^*\n]+\*)/;

export function answerLinkKind(address: string): "in-app" | "external" | "refused" {
  if (toOwnPath(address)) return "in-app";
  return toWebAddress(address, ["https:", "http:", "mailto:"]) ? "external" : "refused";
}

/**
 * Where a link leads, unless its words say exactly that. They are the assistant's, which may have read them somewhere: the
 * user sees the real place.
 */
export function untoldPlace(words: string, address: string): string | undefined {
  const { host, pathname, search, hash } = new URL(address);
  const place = host || pathname;
  const written = words.trim().replace(/^(https?:\/\/|mailto:)/, "");
  return [place, `${place}/`, host + pathname + search + hash].includes(written) ? undefined : place;
}

interface AnswerSections {
  preamble: string;
  sections: { heading: string; body: string }[];
}

export function splitAnswerSections(text: string): AnswerSections {
  const preamble: string[] = [];
  const sections: { heading: string; lines: string[] }[] = [];
  let isFenced = false;
  for (const line of text.split(/\r?\n/)) {
    if (line.trimStart().startsWith("```")) isFenced = !isFenced;
    const heading = !isFenced && /^##\s+(.+)$/.exec(line)?.[1]?.trim();
    if (heading) sections.push({ heading, lines: [] });
    else (sections.at(-1)?.lines ?? preamble).push(line);
  }
  return {
    preamble: preamble.join("\n"),
    sections: sections.map(({ heading, lines }) => ({ heading, body: lines.join("\n") })),
  };
}

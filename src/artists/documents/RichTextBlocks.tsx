/*
 * Turns a document's text into plain React elements: the parser splits it into blocks, Block picks
 * an element for each kind, and inline handles bold and slanted words within a block. The text
 * ends up as React children, so markup in it is shown as characters and not interpreted.
 */
import type { ReactNode } from "react";
import { cn } from "@/kit/cn";
import { parseRichTextBlocks, type RichTextBlock } from "./rich-text";

const HEADINGS = ["tw:text-lg tw:font-semibold", "tw:text-base tw:font-semibold", "tw:text-sm tw:font-semibold"];

/** What a document says, without its looks. */
export function RichTextBlocks({ content, className }: { content: string; className?: string }) {
  const blocks = parseRichTextBlocks(content);
  // Without blocks there is no wrapper either, so no empty box takes up space.
  if (!blocks.length) return null;
  return (
    <div className={cn("tw:flex tw:flex-col tw:gap-2.5 tw:wrap-anywhere", className)}>
      {blocks.map((block, place) => (
        <Block key={place} block={block} />
      ))}
    </div>
  );
}

/**
 * After the three early returns the type is narrowed to a list, which is why ordered and items can
 * be read without a check.
 */
function Block({ block }: { block: RichTextBlock }) {
  if (block.kind === "rule") return <hr className="tw:my-1 tw:w-full tw:border-0 tw:border-t tw:border-line" />;
  if (block.kind === "paragraph") return <p className="tw:leading-[1.55]">{inline(block.text)}</p>;
  if (block.kind === "heading") {
    // The cast merely gives JSX one known tag to check; the element rendered still follows the
    // level.
    const Heading = `h${block.level}` as "h3";
    // Levels beyond the third share the smallest look: level 5 gives min(5, 3) - 1 = 2, the last
    // entry.
    const look = HEADINGS[Math.min(block.level, HEADINGS.length) - 1];
    return <Heading className={look}>{inline(block.text)}</Heading>;
  }
  const List = block.ordered ? "ol" : "ul";
  return (
    <List className={cn("tw:flex tw:flex-col tw:gap-1 tw:pl-5", block.ordered ? "tw:list-decimal" : "tw:list-disc")}>
      {block.items.map((item, place) => (
        <li key={place}>{inline(item)}</li>
      ))}
    </List>
  );
}

/** "**Bold**" and "*slanted*" words. */
const inline = (text: string): ReactNode[] =>
  text.split(/(\*\*[^*]+\*\*|\*[^*\s][^*]*\*)/).map((part, place) => {
    // Splitting on a captured group alternates plain and matched text: "a **b** c" becomes "a ",
    // "**b**", " c". Odd places are therefore the marked ones, even when the text begins with one,
    // since an empty string then comes first.
    if (place % 2 === 0) return part;
    return part.startsWith("**") ? (
      <strong key={place}>{part.slice(2, -2)}</strong>
    ) : (
      <em key={place}>{part.slice(1, -1)}</em>
    );
  });

/*
 * Turns the Markdown of an answer into React elements, without ever passing HTML through. The text
 * is first cut into blocks, each block is drawn by its kind, and the lines or cells within are
 * split into plain text and inline tokens. The patterns that recognise a form are also used here
 * to take it apart, so a change to one affects both steps.
 */
import { memo, type ReactNode } from "react";
import { cn } from "@/kit/cn";
import { AnswerLink } from "./AnswerLink";
import { blocksOf, BULLET, cellsOf, HEADING, INLINE_TOKEN, type Block } from "./markdown";

const CAPTION = "tw:text-xs tw:tracking-wide tw:text-ink-soft tw:uppercase";
/**
 * Indexed by the number of marks less one.
 */
const HEADINGS = [
  ["h1", "tw:text-xl"],
  ["h2", "tw:text-lg"],
  ["h3", CAPTION],
  ["h4", CAPTION],
] as const;

/**
 * Expects a token that INLINE_TOKEN has matched in full, as it cuts off the marks without checking
 * for them. Tokens don't nest: a link within bold text stays as written.
 */
function renderToken(token: string, key: number): ReactNode {
  // Tested before the single asterisk, which "**a**" starts with too.
  if (token.startsWith("**"))
    return (
      <strong key={key} className="tw:font-semibold">
        {token.slice(2, -2)}
      </strong>
    );
  const inner = token.slice(1, -1);
  if (token.startsWith("*")) return <em key={key}>{inner}</em>;
  if (token.startsWith("`"))
    return (
      <code key={key} className="tw:rounded-tag tw:bg-sunken tw:px-1 tw:font-mono tw:text-xs">
        {inner}
      </code>
    );
  // For "[a](/b)" inner is "a](/b": the split is at 1, which gives the text "a" and the address
  // "/b". The pattern allows no closing bracket in the text, so the first match is the border.
  const split = inner.indexOf("](");
  return <AnswerLink key={key} text={inner.slice(0, split)} address={inner.slice(split + 2)} />;
}

/**
 * The pattern has one capturing group, so split keeps the tokens at the odd places: "a *b* c"
 * becomes "a ", "*b*", " c". A second capturing group would break this count.
 */
const renderInlineMarkdown = (line = ""): ReactNode[] =>
  line.split(INLINE_TOKEN).map((part, index) => (index % 2 ? renderToken(part, index) : part));

function Table({ lines }: { lines: string[] }) {
  // The gap skips the second line, the separator that made blocksOf begin a table. Thus "| a | b
  // |", "|---|---|", "| 1 | 2 |" give the header a, b and one row 1, 2.
  const [header = [], , ...rows] = lines.map(cellsOf);
  return (
    <div className="tw:my-1 tw:overflow-x-auto tw:rounded-control tw:border tw:border-line">
      <table className="tw:w-full tw:text-xs tw:wrap-normal tw:[&_:is(th,td)]:px-2.5 tw:[&_:is(th,td)]:py-1.5">
        <thead className="tw:bg-canvas">
          <tr>
            {header.map((cell, index) => (
              <th key={index} className="tw:text-left tw:font-semibold">
                {renderInlineMarkdown(cell)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((cells, row) => (
            <tr key={row} className="tw:border-t tw:border-line">
              {cells.map((cell, index) => (
                <td key={index} className="tw:align-top">
                  {renderInlineMarkdown(cell)}
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

// Of an answer that streams, only the last block is drawn anew.
const AnswerBlock = memo(function AnswerBlock({ kind, source }: Block) {
  // An empty line is a block as well; the minimum height keeps it visible as a space between
  // paragraphs.
  if (kind === "line") return <p className="tw:min-h-2">{renderInlineMarkdown(source)}</p>;
  if (kind === "table") return <Table lines={source.split("\n")} />;
  if (kind === "list")
    return (
      <ul className="tw:my-1 tw:list-disc tw:space-y-0.5 tw:pl-5">
        {source.split("\n").map((line, index) => (
          <li key={index}>{renderInlineMarkdown(BULLET.exec(line)?.[1])}</li>
        ))}
      </ul>
    );
  const [, marks = "", text] = HEADING.exec(source) ?? [];
  // "###" has length 3 and takes index 2, the h3. Five or six marks find no entry and are drawn as
  // h4.
  const [Heading, look] = HEADINGS[marks.length - 1] ?? HEADINGS[3];
  return (
    <Heading className={cn("tw:mt-2 tw:mb-1 tw:font-semibold tw:first:mt-0", look)}>
      {renderInlineMarkdown(text)}
    </Heading>
  );
});

/**
 * blocksOf builds new objects on each render, but a block's properties are spread as two strings,
 * which memo compares by value. Passing the object itself would redraw every block.
 */
export function AnswerMarkdown({ text }: { text: string }) {
  return (
    <div className="tw:wrap-anywhere">
      {blocksOf(text).map((block, index) => (
        <AnswerBlock key={index} {...block} />
      ))}
    </div>
  );
}

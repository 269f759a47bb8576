/*
 * Shows a text as wrapping code beside a control that copies that same text; `tooltipText` doubles
 * as the accessible name, unless the spread after it brings an `ariaLabel`.
 */
import { Clipboard, type ClipboardProps } from "./Clipboard";

type SnippetProps = Pick<ClipboardProps, "ariaLabel" | "tooltipText" | "copiedTooltipText"> & { text: string };

/** Code to paste elsewhere, with its copy button. */
export const Snippet = ({ text, ...clipboard }: SnippetProps) => (
  <div className="tw:flex tw:items-start tw:gap-3 tw:rounded-control tw:bg-sunken tw:p-3">
    <code className="tw:grow tw:font-mono tw:text-sm tw:whitespace-pre-wrap tw:wrap-anywhere">{text}</code>
    <Clipboard text={text} ariaLabel={clipboard.tooltipText} placement="top" {...clipboard} />
  </div>
);

/*
 * Gives the kit's `Clipboard` its own copy routine, which writes either a text or a table made
 * from rows and columns.
 */
import { Clipboard as KitClipboard, type ClipboardProps as KitClipboardProps } from "../actions/Clipboard";
import { writeClipboard } from "../actions/copy-text";
import { tableCopyText, type CopiedColumn } from "./tables/table-copy-text";

export interface ClipboardProps<Row> extends Pick<
  KitClipboardProps,
  "text" | "label" | "tooltipText" | "placement" | "container" | "children"
> {
  /** With `columns`, a table to copy when there is no text. */
  data?: readonly Row[];
  /**
   * Ignored as soon as `text` is set.
   */
  columns?: readonly CopiedColumn<Row>[];
  onCopySuccess?: () => void;
  containerClassName?: string;
  isMobile?: boolean;
}

export function Clipboard<Row>({
  text,
  data = [],
  columns = [],
  onCopySuccess,
  containerClassName,
  placement = "top",
  isMobile = false,
  ...rest
}: ClipboardProps<Row>) {
  async function copy() {
    // `??` lets an empty text count as a text, so the table is used only when `text` is null or
    // undefined.
    await writeClipboard(text ?? tableCopyText(data, columns));
    // Not reached when writing fails; the rejection passes on to the kit's control.
    onCopySuccess?.();
  }
  return (
    <KitClipboard {...rest} onCopy={copy} placement={isMobile ? "top" : placement} className={containerClassName} />
  );
}

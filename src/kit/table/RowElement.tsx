import type { HTMLAttributes } from "react";
import type { RowProps } from "./row-parts";

interface RowElementProps<Row> extends HTMLAttributes<HTMLElement> {
  as: "tbody" | "li";
  of: RowProps<Row>;
}

/** The element around a row and what it opens: draggable, or measured for a long list. */
export function RowElement<Row>({ as: Tag, of: { id, index, parts, measure }, ...rest }: RowElementProps<Row>) {
  if (parts.drag) return <parts.drag.Item {...rest} as={Tag} dragId={id} />;
  return <Tag {...rest} ref={measure} data-index={index} />;
}

import { useId, type ComponentPropsWithRef, type ElementType } from "react";
import { RowNameId } from "../actions/row-name";

/** One of several `li` or `article` elements that hold the same buttons: its `aria-label` tells whose each button is. */
export function NamedItem({ as: Element, ...rest }: ComponentPropsWithRef<"div"> & { as: ElementType }) {
  const ownId = useId();
  const id = rest.id ?? ownId;
  return (
    <RowNameId value={rest["aria-label"] && id}>
      <Element {...rest} id={id} />
    </RowNameId>
  );
}

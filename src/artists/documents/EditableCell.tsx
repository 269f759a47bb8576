import { useState, type ReactNode } from "react";
import { Button, type ButtonProps } from "@/kit/actions/Button";

interface EditableCellProps extends Pick<ButtonProps, "size" | "variant" | "aria-label"> {
  content: ReactNode;
  /** The select that takes its place, until it is left or `close` is called. */
  children: (close: () => void) => ReactNode;
}

/** A cell that turns into a select when it is pressed. */
export function EditableCell({ content, children, ...button }: EditableCellProps) {
  const [isEdited, setEdited] = useState(false);
  if (!isEdited)
    return (
      <Button {...button} className="tw:max-w-full tw:justify-items-stretch" onClick={() => setEdited(true)}>
        {content}
      </Button>
    );
  return <div ref={openMenu}>{children(() => setEdited(false))}</div>;
}

function openMenu(cell: HTMLElement | null): void {
  const select = cell?.querySelector<HTMLElement>("[role=combobox]");
  select?.focus();
  select?.click();
}

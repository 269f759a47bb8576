import type { ComponentType } from "react";
import { useFetchedAhead, whenWanted } from "@/kernel/when-wanted";

/** A dialog of a linked page, whose code doesn't hold back the page's first sight: it comes right after. */
export function laterDialog<Props extends { isOpen?: boolean }>(load: () => Promise<ComponentType<Props>>) {
  const Dialog = whenWanted(load);
  return function LaterDialog(props: Props) {
    useFetchedAhead(Dialog);
    return props.isOpen && <Dialog {...props} />;
  };
}

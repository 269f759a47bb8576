import { lazy, Suspense, useEffect, type ComponentType } from "react";
import { afterPaint } from "@/kit/browser/after-paint";

/**
 * A dialog of a linked page, whose code doesn't hold back the page's first sight: it comes right after, since the
 * connection may be gone once the dialog is opened.
 */
export function laterDialog<Props extends { isOpen?: boolean }>(load: () => Promise<ComponentType<Props>>) {
  const Dialog = lazy(async () => ({ default: await load() }));
  return function LaterDialog(props: Props) {
    useEffect(() => afterPaint(() => void load().catch(() => {})), []);
    return (
      props.isOpen && (
        <Suspense>
          <Dialog {...props} />
        </Suspense>
      )
    );
  };
}

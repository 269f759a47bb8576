/*
 * Shows a spinner beside the given words in an `output`, whose built-in status role lets screen
 * readers announce the words; the icon is hidden from them.
 */
import { LoaderCircle } from "lucide-react";
import type { ReactNode } from "react";

/** What a page waits for. */
export function AuthProgress({ children }: { children: ReactNode }) {
  return (
    <output className="tw:flex tw:items-center tw:justify-center tw:gap-2.5 tw:py-8 tw:text-ink-soft">
      <LoaderCircle aria-hidden size={18} className="tw:shrink-0 tw:animate-spin tw:text-accent" />
      {children}
    </output>
  );
}

import "@/kernel/frame/typeface.css";
import type { ReactNode } from "react";
import { useDocumentTitle } from "@/kernel/document-title";
import { useAwaitsTypeface } from "@/kernel/frame/typeface";
import { OrganiserMark, type Organiser } from "./OrganiserMark";

interface PublicFrameProps {
  width?: number | string;
  /** Whether it shows what the link is for. */
  isStanding: boolean;
  children: ReactNode;
}

/** The column of a page that opens without an account. */
export function PublicFrame({ width = 640, isStanding, children }: PublicFrameProps) {
  const fontFamily = useAwaitsTypeface(isStanding)
    ? `var(--baseFont, "Inter Stand-In"), system-ui, sans-serif`
    : undefined;
  return (
    <main
      style={{ maxWidth: width, fontFamily }}
      className="tw:mx-auto tw:flex tw:min-h-dvh tw:w-full tw:flex-col tw:gap-6 tw:bg-surface tw:px-4 tw:py-6 tw:sm:px-6 tw:sm:py-10"
    >
      {children}
    </main>
  );
}

interface PublicHeaderProps {
  organiser: Organiser | null;
  title: string;
  /** Such as the event's name, day and place; those that are missing are left out. */
  facts?: (string | null | undefined)[];
  children?: ReactNode;
}

/** Who asks, what for, and an introduction. It names the browser's tab, too. */
export function PublicHeader({ organiser, title, facts = [], children }: PublicHeaderProps) {
  useDocumentTitle(title);
  return (
    <header className="tw:flex tw:flex-col tw:gap-4">
      <OrganiserMark organiser={organiser} />
      <div>
        <h1 className="tw:text-2xl tw:font-semibold tw:tracking-tight tw:text-balance tw:wrap-anywhere">{title}</h1>
        <p className="tw:mt-1 tw:text-ink-soft tw:wrap-anywhere tw:empty:hidden">{facts.filter(Boolean).join(" · ")}</p>
      </div>
      {children}
    </header>
  );
}

import type { ReactNode } from "react";
import { cn } from "../cn";

const layouts = {
  grid: "tw:grid tw:grid-cols-[repeat(auto-fill,minmax(140px,1fr))] tw:gap-x-6 tw:gap-y-4 tw:[&_dt]:mb-0.5",
  rows: "tw:divide-y tw:divide-line tw:*:flex tw:*:items-baseline tw:*:justify-between tw:*:gap-4 tw:*:py-2 tw:[&_dd]:text-right tw:[&_dt]:max-w-5/6 tw:[&_dt]:grow tw:[&_dt]:basis-1/3 tw:[&_dt]:wrap-break-word",
};

interface DefinitionListProps {
  /** "grid" sets each label above its value; "rows" sets them at the two ends of a line. */
  layout?: keyof typeof layouts;
  className?: string;
  children?: ReactNode;
}

/** Facts with their labels. */
export function DefinitionList({ layout = "grid", className, children }: DefinitionListProps) {
  return <dl className={cn(layouts[layout], className)}>{children}</dl>;
}

/** An email address that doesn't fit on its line goes on after the "@". */
function breakable(value: ReactNode): ReactNode {
  const [name, domain, ...more] = typeof value === "string" ? value.split("@") : [];
  if (!domain || more.length) return value;
  return (
    <>
      {name}@<wbr />
      {domain}
    </>
  );
}

interface DefinitionItemProps {
  label: ReactNode;
  className?: string;
  children?: ReactNode;
}

export function DefinitionItem({ label, className, children }: DefinitionItemProps) {
  return (
    <div className={cn("tw:min-w-0", className)}>
      <dt className="tw:text-sm tw:text-ink-soft">{label}</dt>
      <dd className="tw:min-w-0 tw:wrap-anywhere">{breakable(children) ?? "—"}</dd>
    </div>
  );
}

/*
 * Renders a heading whose `level` picks the tag alone, while the text size stays the same unless
 * `className` changes it.
 */
import type { ReactNode } from "react";
import { cn } from "../cn";

interface SectionTitleProps {
  title: ReactNode;
  level?: 2 | 3 | 4;
  id?: string;
  className?: string;
}

export function SectionTitle({ title, level = 2, id, className }: SectionTitleProps) {
  // Level 3 gives "h3"; the capital lets JSX read it as a variable.
  const Heading = `h${level}` as const;
  return (
    <Heading id={id} className={cn("tw:min-w-0 tw:text-lg tw:font-semibold tw:wrap-anywhere", className)}>
      {title}
    </Heading>
  );
}

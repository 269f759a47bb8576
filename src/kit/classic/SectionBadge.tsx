import type { ReactNode } from "react";
import { Badge } from "../badges/Badge";

/** A small title above a part of a section. */
export function SectionBadge({ title, className }: { title: ReactNode; className?: string }) {
  return <Badge variant="orin" text={title} className={className} />;
}

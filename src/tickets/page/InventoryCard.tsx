import { useId, type ReactNode } from "react";
import { CountBadge } from "@/kit/CountBadge";
import type { IconName } from "@/kit/Icon";
import { SectionHeader } from "@/kit/SectionHeader";
import { SurfaceCard } from "@/kit/SurfaceCard";

interface InventoryCardProps {
  title: string;
  icon: IconName;
  /** Of the page's walkthrough. */
  anchor: string;
  count?: number;
  subtitle?: ReactNode;
  actions?: ReactNode;
  children?: ReactNode;
}

/** A section of the page whose list runs from edge to edge. */
export function InventoryCard({ anchor, count, children, ...header }: InventoryCardProps) {
  const titleId = useId();
  return (
    <SurfaceCard as="section" aria-labelledby={titleId} data-walkthrough={anchor} className="tw:p-0 tw:md:p-0">
      <SectionHeader {...header} titleId={titleId} className="tw:p-4 tw:md:px-5">
        {!!count && <CountBadge count={count} max={9999} />}
      </SectionHeader>
      {children}
    </SurfaceCard>
  );
}

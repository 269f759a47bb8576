import type { ComponentPropsWithRef, ElementType, ReactNode } from "react";
import { Card, type CardProps } from "../layout/Card";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";
import { SurfaceCard } from "../layout/SurfaceCard";

/** The titled card of older screens, which may carry a second icon. */
export function TitledPaperCard({ icon, icon2, ...card }: CardProps & { icon2?: IconSlot }) {
  const icons = icon2 && (
    <span className="tw:flex tw:gap-1">
      <SlotIcon icon={icon} />
      <SlotIcon icon={icon2} />
    </span>
  );
  return <Card icon={icons || icon} {...card} />;
}

export interface PaperBlendCardProps extends ComponentPropsWithRef<"div"> {
  as?: ElementType;
  contentClassName?: string;
  children?: ReactNode;
}

/** The plain card of older screens, often a form. */
export function PaperBlendCard({ contentClassName, children, ...card }: PaperBlendCardProps) {
  return (
    <SurfaceCard {...card}>
      <div className={contentClassName}>{children}</div>
    </SurfaceCard>
  );
}

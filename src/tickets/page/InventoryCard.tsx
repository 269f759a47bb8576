/*
 * Supplies the shared pieces of the inventory's sections: the card with its header, the empty
 * state, and the refresh and create buttons. The card drops its own padding and the header brings
 * its own instead, so the children reach both edges.
 */
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button, type ButtonProps } from "@/kit/actions/Button";
import { CountBadge } from "@/kit/badges/CountBadge";
import { EmptyState } from "@/kit/status/EmptyState";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";

interface InventoryCardProps {
  title: string;
  icon: IconName;
  /** Of the page's walkthrough. */
  anchor: string;
  /**
   * No badge is drawn for 0 or while the count is unknown.
   */
  count?: number;
  subtitle?: ReactNode;
  actions?: ReactNode;
  children?: ReactNode;
}

/** A section of the page whose list runs from edge to edge. */
export function InventoryCard({ anchor, count, children, ...header }: InventoryCardProps) {
  // Ties the section to its heading, so that assistive technology names the region by the title.
  const titleId = useId();
  return (
    <SurfaceCard as="section" aria-labelledby={titleId} data-walkthrough={anchor} className="tw:p-0 tw:md:p-0">
      <SectionHeader {...header} isTight titleId={titleId} className="tw:p-4 tw:md:px-5">
        {!!count && <CountBadge count={count} max={9999} />}
      </SectionHeader>
      {children}
    </SurfaceCard>
  );
}

export const InventoryEmpty = (props: { title: string; description: string; actions?: ReactNode }) => (
  <EmptyState {...props} className="tw:border-t tw:border-line tw:py-7" />
);

export function RefreshButton(props: { isLoading: boolean; onClick: () => void }) {
  // The button shows an icon alone, so this text serves as both its tooltip and its accessible
  // name.
  const label = useTranslation("events").t("eventTickets.refreshAction");
  const icon = <Icon name="refresh" size={16} />;
  return <Button {...props} variant="ghost" size="icon-compact" title={label} aria-label={label} startIcon={icon} />;
}

interface CreateButtonProps extends Pick<ButtonProps, "variant" | "disabled"> {
  label: string;
  /** Just "Create", for beside the section's title. */
  isShort?: boolean;
  onClick: () => void;
}

/**
 * `label` stays the accessible name when `isShort` cuts the visible text, so short buttons beside
 * different titles can still be told apart.
 */
export function CreateButton({ label, isShort, variant = "tertiary", ...rest }: CreateButtonProps) {
  const { t } = useTranslation("events");
  return (
    <Button {...rest} variant={variant} size="sm" aria-label={label} startIcon={<Icon name="plus" size={14} />}>
      {isShort ? t("eventTickets.createAction") : label}
    </Button>
  );
}

import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import type { IconName } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";

interface HubCardProps {
  title: string;
  icon: IconName;
  /** Opens the section that has more. */
  onOpen?: () => void;
  /** `HubRow` and `HubNote`. */
  children: ReactNode;
  "data-walkthrough"?: string;
}

/** A card on the hub of an act, a stage or a day. */
export function HubCard({ title, icon, onOpen, children, ...rest }: HubCardProps) {
  const { t } = useTranslation("eventHubs", { keyPrefix: "common" });
  return (
    <Card
      {...rest}
      title={title}
      icon={icon}
      className="tw:break-inside-avoid"
      contentClassName="tw:flex tw:flex-col tw:divide-y tw:divide-line"
      rightAction={
        onOpen && (
          <Button
            size="xs"
            variant="tertiary"
            className="tw:print:hidden"
            aria-label={t("openCard", { title })}
            onClick={onOpen}
          >
            {t("open")}
          </Button>
        )
      }
    >
      {children}
    </Card>
  );
}

interface HubRowProps {
  children: ReactNode;
  /** A quieter line under it. */
  secondary?: ReactNode;
  /** At the end of the line. */
  aside?: ReactNode;
}

export const HubRow = ({ children, secondary, aside }: HubRowProps) => (
  <div className="tw:flex tw:items-baseline tw:justify-between tw:gap-3 tw:py-2 tw:has-[>:last-child_:is(a,button)]:items-center">
    <div className="tw:min-w-0 tw:wrap-anywhere">
      {children}
      {secondary && <div className="tw:text-sm tw:text-ink-soft">{secondary}</div>}
    </div>
    {aside && <div className="tw:shrink-0 tw:text-right tw:text-sm tw:text-ink-soft">{aside}</div>}
  </div>
);

export const HubNote = ({ children }: { children: ReactNode }) => (
  <p className="tw:py-2 tw:text-sm tw:text-ink-soft">{children}</p>
);

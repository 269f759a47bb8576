import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { RecordList } from "@/kit/display/RecordList";
import type { IconName } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";

interface HubCardProps {
  title: string;
  icon: IconName;
  /** Opens the section that has more. */
  onOpen?: () => void;
  /** `RecordRow` and `HubNote`. */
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
      <RecordList>{children}</RecordList>
    </Card>
  );
}

/** What a card says in place of records, or below them. */
export const HubNote = ({ children }: { children: ReactNode }) => (
  <li className="tw:py-2.5 tw:text-sm tw:text-ink-soft">{children}</li>
);

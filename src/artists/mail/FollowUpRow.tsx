import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { labelled } from "@/kit/values/labelled";

interface FollowUpRowProps {
  title: string;
  badge?: ReactNode;
  description?: string | null;
  /** Whose it is, and until when. */
  facts: (string | false | null)[];
  isTask: boolean;
  isBusy: boolean;
  /** For those who may make a task of it. */
  onAccept?: () => void;
}

/** Something that an email or a call asks for. */
export function FollowUpRow({ title, badge, description, facts, isTask, isBusy, onAccept }: FollowUpRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "followUps" });
  const known = facts.filter(Boolean).join(" · ");
  return (
    <li className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-x-4 tw:gap-y-2 tw:py-2.5 tw:first:pt-0 tw:last:pb-0">
      <div className="tw:min-w-0 tw:grow tw:basis-60 tw:wrap-anywhere">
        <div
          className={cn("tw:flex tw:flex-wrap tw:items-center tw:gap-2", isTask && "tw:text-ink-soft tw:line-through")}
        >
          {badge}
          {title}
        </div>
        {description && <div className="tw:text-sm tw:text-ink-soft">{description}</div>}
        {known && <div className="tw:text-sm tw:text-ink-soft">{known}</div>}
      </div>
      {isTask ? (
        <Badge variant="success" iconName="check" text={t("taskCreated")} />
      ) : (
        onAccept && (
          <Button
            size="xs"
            variant="tertiary"
            data-confirms
            isLoading={isBusy}
            startIcon={<Icon name="plus" size={12} />}
            aria-label={labelled(t("addAsTask"), title)}
            onClick={onAccept}
          >
            {t("addAsTask")}
          </Button>
        )
      )}
    </li>
  );
}

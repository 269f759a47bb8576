/*
 * Draws one follow-up as a record row that ends in one of three ways: a success badge once it is a
 * task, a button that makes it one, or nothing where the caller gives no `onAccept`. It keeps no
 * state of its own, so the change from button to badge comes about only through new props.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { labelled } from "@/kit/values/labelled";

interface FollowUpRowProps {
  title: string;
  badge?: ReactNode;
  description?: string | null;
  /** Whose it is, and until when. */
  facts: (string | false | null)[];
  /**
   * Wins over `onAccept`: a follow-up that is a task has its title struck through and offers no
   * button.
   */
  isTask: boolean;
  /**
   * Reaches the button alone, so it changes nothing on a row without one.
   */
  isBusy: boolean;
  /** For those who may make a task of it. */
  onAccept?: () => void;
}

/** Something that an email or a call asks for. */
export function FollowUpRow({ title, badge, description, facts, isTask, isBusy, onAccept }: FollowUpRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "followUps" });
  return (
    <RecordRow
      isStacked
      title={isTask ? <span className="tw:text-ink-soft tw:line-through">{title}</span> : title}
      notes={[description, facts.filter(Boolean).join(" · ")]}
    >
      {badge}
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
    </RecordRow>
  );
}

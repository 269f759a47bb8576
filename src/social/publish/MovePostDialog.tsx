/*
 * Lets someone pick a new day for a post and hands the resulting moment to move as an ISO string.
 * The chosen day, the picker's refusal and the current time are weighed up on each render to
 * decide whether the move can be confirmed. The dialog closes itself only after the write
 * succeeds.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readDate } from "@/kernel/format/dates";
import type { Write } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { asDayText } from "@/kit/date-picker/date-values";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FormControl } from "@/kit/form/FormControl";
import { useNow } from "@/kit/status/useNow";
import { movedTo } from "./moved-post";
import type { SocialPost } from "./social-post";

interface MovePostDialogProps {
  post: SocialPost;
  move: Write<{ post: SocialPost; scheduledAt: string }, unknown>;
  onClose: () => void;
}

/** Moves a post to another day, at the same time of day. */
export function MovePostDialog({ post, move, onClose }: MovePostDialogProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "calendar.move" });
  const format = useFormat();
  const now = useNow(10_000);
  // A post without a scheduled time is treated as if it were scheduled now.
  const scheduled = readDate(post.scheduledAt ?? now, "UTC")!;
  const [day, setDay] = useState(() => asDayText(scheduled));
  const [refusal, setRefusal] = useState<string>();
  // The original day gives no moment, so confirming stays disabled until a different day is
  // picked.
  const isOther = !!day && day !== asDayText(scheduled);
  const moment = isOther ? movedTo(scheduled, day) : undefined;
  // Today can be picked although the kept time has gone by. At 15:00, moving a 09:00 post to today
  // is past, which shows the error and blocks confirming.
  const isPast = !!moment && moment.getTime() <= now;
  // Closing does nothing while the write is running. A failed write leaves the dialog open, with
  // the chosen day kept for another try.
  const close = () => !move.isPending && onClose();
  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("title")}
      onClose={close}
      actions={
        <>
          <Button variant="tertiary" disabled={move.isPending} onClick={close}>
            {t("keep")}
          </Button>
          <Button
            data-confirms
            disabled={!moment || isPast || !!refusal || move.isPending}
            isLoading={move.isPending}
            onClick={() => void move({ post, scheduledAt: moment!.toISOString() }).then(onClose, () => {})}
          >
            {t("confirm")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p>{t("body", { time: format.momentClock(scheduled) })}</p>
        <FormControl label={t("dateLabel")} htmlFor="new-date" error={refusal ?? (isPast && t("pastError"))}>
          <DatePicker
            id="new-date"
            value={day}
            showTimeSelect={false}
            minDate={new Date(now)}
            onChange={(text) => setDay(text.slice(0, 10))}
            onRefusal={setRefusal}
          />
        </FormControl>
      </div>
    </BaseModal>
  );
}

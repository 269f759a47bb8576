/*
 * Lists the posting times of each account and lets them be edited in a form of their own. Every
 * account card runs its own query, so accounts load and fail independently, and its edit button
 * appears once its schedule is there. The loaded schedule seeds the form, and saving sends the
 * whole set of times back and names the brand's publishing path as what to refresh. Cards and form
 * share one numbering of weekdays, from 1 to 7.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SelectField, TimeField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { socialAccountOptionLabel } from "../accounts/social-accounts";
import { postingScheduleQuery, savePostingTimes, type PostingSchedule, type PostingTimes } from "./posting-times";
import type { SocialPublishingAccount } from "./publishing-accounts";
import { publishingPath } from "./social-post";

interface PostingTimesDialogProps {
  brandId: string;
  accounts: readonly SocialPublishingAccount[];
  onClose: () => void;
}

/** When each account is ready to post. */
export function PostingTimesDialog({ brandId, accounts, onClose }: PostingTimesDialogProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "postingTimes" });
  return (
    <BaseModal isOpen title={t("title")} size="lg" onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-ink-soft">{t("description")}</p>
        {accounts.map((account) => (
          <AccountTimes key={account.id} brandId={brandId} account={account} />
        ))}
      </div>
    </BaseModal>
  );
}

/** 1 is Monday. */
function useWeekdays() {
  const format = useFormat();
  // 1 January 2024 was a Monday, so the dates 1 to 7 January run from Monday to Sunday. Weekday 3
  // becomes 2024-01-03 and is labelled Wednesday. The fixed 0 before the value relies on single
  // digits.
  return [1, 2, 3, 4, 5, 6, 7].map((value) => ({
    value,
    label: format.venueDay(`2024-01-0${value}`, { weekday: "long" }),
  }));
}

function AccountTimes({ brandId, account }: { brandId: string; account: SocialPublishingAccount }) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "postingTimes" });
  const { t: common } = useTranslation();
  const { t: social } = useTranslation("social");
  const format = useFormat();
  const weekdays = useWeekdays();
  // Asked without a window, unlike in the calendar tab, where the same query is given the bounds
  // of the visible period.
  const schedule = useQuery(postingScheduleQuery(brandId, account.id));
  const [isEditing, setEditing] = useState(false);
  const name = socialAccountOptionLabel(account, social);
  const nameOfDay = (day: number) => weekdays.find(({ value }) => value === day)?.label;
  // The schedule's source doubles as a translation key, so each possible source needs a text under
  // postingTimes. A schedule with no slots shows a dash. Open slots have three outcomes: no line
  // when the field is absent, a noOpenSlots text when the list is empty, and otherwise the first
  // three moments.
  return (
    <SurfaceCard as="section">
      <SectionHeader
        level={3}
        title={name}
        className="tw:mb-2"
        actions={
          schedule.data && (
            <Button
              variant="tertiary"
              size="sm"
              aria-label={labelled(common("edit"), name)}
              onClick={() => setEditing(true)}
            >
              {common("edit")}
            </Button>
          )
        }
      />
      <LoadState of={schedule} failedTitle={t("loadFailed")}>
        {({ source, slots, timezone, suggested, openSlots }) => (
          <div className="tw:flex tw:flex-col tw:gap-1 tw:text-sm">
            <p>
              {labelled(
                t(source),
                slots.map(({ weekday, time }) => `${nameOfDay(weekday)} ${format.clock(time)}`).join(comma()) || "—",
              )}
            </p>
            <p className="tw:text-ink-soft">
              {labelled(t("timezone"), timezone.replaceAll("_", " "))}
              {source === "suggested" && suggested.basedOnHistory && ` · ${t("basedOnHistory")}`}
            </p>
            {openSlots && (
              <p className="tw:text-ink-soft">
                {openSlots.length
                  ? labelled(
                      t("openSlots"),
                      openSlots
                        .slice(0, 3)
                        .map((at) => format.moment(at))
                        .join(" · "),
                    )
                  : t("noOpenSlots")}
              </p>
            )}
          </div>
        )}
      </LoadState>
      {isEditing && schedule.data && (
        <EditTimesDialog brandId={brandId} name={name} schedule={schedule.data} onClose={() => setEditing(false)} />
      )}
    </SurfaceCard>
  );
}

interface EditTimesDialogProps {
  brandId: string;
  name: string;
  schedule: PostingSchedule;
  onClose: () => void;
}

/**
 * Picks the four savable fields out of a full schedule, so the suggestions, the source and the
 * open slots do not end up in the form values. The lockVersion has no input of its own but travels
 * through the form and goes back with the save.
 */
const timesOf = ({ accountId, lockVersion, timezone, slots }: PostingTimes): PostingTimes => ({
  accountId,
  lockVersion,
  timezone,
  slots,
});

function EditTimesDialog({ brandId, name, schedule, onClose }: EditTimesDialogProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "postingTimes" });
  const format = useFormat();
  const weekdays = useWeekdays();
  // UTC and the schedule's own zone are added by hand because the browser's list need not contain
  // them, and a select without the current value could not show it. The Set drops repeats and
  // keeps the first place, so UTC comes first and just once.
  const zones = [...new Set(["UTC", ...Intl.supportedValuesOf("timeZone"), schedule.timezone])];
  const save = useWrite({
    write: (times: PostingTimes, attempt) => savePostingTimes(brandId, times, attempt),
    refreshes: { path: publishingPath(brandId) },
    success: t("savedToast"),
    failure: t("saveFailed"),
  });
  // The account id in draftPlace keeps the drafts of different accounts apart. Using the
  // suggestion replaces only the slots and the time zone in the form; the account and lockVersion
  // stay, and nothing is saved until the form is submitted. A new row starts as Monday at 18:00.
  return (
    <FormDialog<PostingTimes>
      title={name}
      draftPlace={`posting-times/${schedule.accountId}`}
      submitLabel={t("save")}
      initialValues={timesOf(schedule)}
      onSubmit={save}
      onClose={onClose}
      actions={({ patch }) => (
        <Button
          variant="tertiary"
          onClick={() => patch({ slots: schedule.suggested.slots, timezone: schedule.suggested.timezone })}
        >
          {t("useSuggested")}
        </Button>
      )}
    >
      <RowsField
        name="slots"
        label={t("saved")}
        newRow={{ weekday: 1, time: "18:00" }}
        addLabel={t("addSlot")}
        removeLabel={({ weekday, time }) =>
          labelled(t("removeSlot"), `${weekdays.find(({ value }) => value === weekday)?.label} ${format.clock(time)}`)
        }
      >
        {(at) => (
          <>
            <SelectField name={`${at}.weekday`} ariaLabel={t("weekday")} options={weekdays} required />
            <TimeField name={`${at}.time`} required />
          </>
        )}
      </RowsField>
      <SelectField
        name="timezone"
        label={t("timezone")}
        options={zones.map((value) => ({ value, label: value.replaceAll("_", " ") }))}
        isSearchable
        required
      />
    </FormDialog>
  );
}

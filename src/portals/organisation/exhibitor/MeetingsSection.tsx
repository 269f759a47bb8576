/*
 * Renders an exhibitor's bookings, a summary of its meeting settings and its own times, with the
 * controls to change them. What is shown comes from the data prop and the writes from
 * useExhibitorMeetingActions, so a change appears once new data is passed in. One piece of state
 * says which of the two dialogs is open, while the question before a decline or cancel belongs to
 * the answer action and is rendered through answer.dialog. On a closed page the buttons for
 * settings and times are left out, and the booking rows are told through their own prop.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { RecordList } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { showToast } from "@/kit/popups/toast";
import { useNetworkingLabels } from "@/site/useNetworkingLabels";
import { labelled } from "@/kit/values/labelled";
import { laterDialog } from "../../later-dialog";
import type { OrganisationSectionProps } from "../sections";
import { ExhibitorBookingRow } from "./ExhibitorBookingRow";
import type { MeetingsData } from "./meetings";
import { useExhibitorMeetingActions } from "./useExhibitorMeetingActions";

/**
 * The dialogs are reached through import() inside a callback, so a bundler can keep their code out
 * of this section's chunk. The modules have named exports, hence the pick after the await.
 */
const SettingsDialog = laterDialog(async () => (await import("./MeetingSettingsDialog")).MeetingSettingsDialog);
const AddTimes = laterDialog(async () => (await import("./AddOwnTimesDialog")).AddOwnTimesDialog);

/** The meetings at an exhibitor's stand, and when it has time for them. */
export function MeetingsSection({ token, data, closed }: OrganisationSectionProps<MeetingsData>) {
  const { timezone, settings, times, bookings } = data;
  const { t, whenLabel, countLabel } = useNetworkingLabels(timezone);
  // Both removeTime and answer expose the input they are working on. Comparing its id with a row's
  // id below marks that row alone as busy and leaves the others as they are.
  const { saveSettings, addTimes, removeTime, answer } = useExhibitorMeetingActions(token);
  // Undefined means that neither dialog is open. One value for both also rules out that they are
  // open together.
  const [dialog, setDialog] = useState<"settings" | "times">();
  const close = () => setDialog(undefined);
  // False while no meetings are taken, so the paragraph below stays empty and its empty:hidden
  // class hides it. Otherwise the second entry may be false, and the filter drops it before
  // joining: with usesEventTimes off, the line is the count alone, without a dangling " · ".
  const facts = settings.taking && [
    t("exhibitors.atOnce", { count: settings.meetingsAtOnce, formatted: countLabel(settings.meetingsAtOnce) }),
    settings.usesEventTimes && t("exhibitorPage.eventTimes"),
  ];
  return (
    <Card
      title={t("views.meetings")}
      subtitle={t("exhibitorPage.intro")}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
    >
      {bookings.length > 0 ? (
        <RecordList>
          {bookings.map((booking) => (
            <ExhibitorBookingRow
              key={booking.id}
              booking={booking}
              timezone={timezone}
              closed={closed}
              pendingMove={answer.pendingInput?.booking.id === booking.id ? answer.pendingInput.move : undefined}
              onAnswer={(move, slotId) => answer.start({ booking, move, slotId })}
            />
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("exhibitorPage.none")}</p>
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
        <div className="tw:min-w-48 tw:flex-1">
          <h3 className="tw:font-medium">{t(settings.taking ? "exhibitors.taking" : "exhibitors.notTaking")}</h3>
          <p className="tw:text-sm tw:text-ink-soft tw:empty:hidden">{facts && facts.filter(Boolean).join(" · ")}</p>
        </div>
        {!closed && (
          <Button size="sm" variant="tertiary" onClick={() => setDialog("settings")}>
            {t("exhibitorPage.change")}
          </Button>
        )}
      </div>
      <section aria-label={t("exhibitorPage.ownTimes")} className="tw:flex tw:flex-col tw:gap-2">
        <h3 className="tw:font-medium">{t("exhibitorPage.ownTimes")}</h3>
        {times.length ? (
          <ul className="tw:flex tw:flex-col tw:gap-1">
            {times.map((time) => {
              // Needed twice: as the row's visible text and inside the remove button's accessible
              // name. The button shows just an icon, so without the time a screen reader would
              // announce the same words on every row.
              const when = whenLabel(time.startsAt, time.endsAt);
              return (
                <li key={time.id} className="tw:flex tw:items-center tw:justify-between tw:gap-2">
                  {when}
                  {!closed && (
                    <Button
                      size="icon"
                      variant="transparent"
                      data-confirms
                      aria-label={labelled(t("actions.remove"), when)}
                      isLoading={removeTime.pendingInput?.id === time.id}
                      onClick={() => removeTime.start(time)}
                    >
                      <Icon name="trash" size={16} />
                    </Button>
                  )}
                </li>
              );
            })}
          </ul>
        ) : (
          <p className="tw:text-ink-soft">{t("exhibitorPage.noOwnTimes")}</p>
        )}
        {!closed && (
          <Button
            variant="tertiary"
            fitContent
            startIcon={<Icon name="plus" size={14} />}
            onClick={() => setDialog("times")}
          >
            {t("times.addTitle")}
          </Button>
        )}
      </section>
      <SettingsDialog isOpen={dialog === "settings"} settings={settings} onSave={saveSettings} onClose={close} />
      <AddTimes
        isOpen={dialog === "times"}
        data={data}
        addTimes={addTimes}
        onAdded={(outcome) => showToast(outcome, "success")}
        onClose={close}
      />
      {answer.dialog}
    </Card>
  );
}

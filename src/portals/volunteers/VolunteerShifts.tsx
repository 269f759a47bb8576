/*
 * Shows the shifts that a volunteer is on and those they could pick. Each of their own shifts can
 * be confirmed, or a request to drop or swap it can be sent through ChangeForm and withdrawn while
 * it is pending. The lists come from the page in the props and the writes go through
 * useVolunteerPortalActions, so nothing here changes a list itself: a new state shows when a new
 * page is passed in. Both lists word their shifts with useShiftText.
 */
import { useState } from "react";
import { dayNow } from "@/artists/event-clock";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { NamedItem } from "@/kit/layout/NamedItem";
import { useTeamWord } from "@/people/useTeamWord";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import type { VolunteerPage } from "@/people/volunteering-api";
import { labelled } from "@/kit/values/labelled";
import { ShiftNotes } from "../shifts/ShiftNotes";
import { useVolunteerPortalActions } from "./useVolunteerPortalActions";

interface ShiftsProps {
  token: string;
  page: VolunteerPage;
}
/**
 * Taken from the page's type, so it follows when the API's shifts change.
 */
type OwnShift = VolunteerPage["shifts"][number];

/**
 * Asks for just the fields it uses, so that own shifts and open ones both fit. Empty parts are
 * left out of where: a shift with a team and a zone but no role reads as those two with one dot
 * between them.
 */
function useShiftText() {
  const { shiftTimes } = useVolunteeringLabels();
  const teamWord = useTeamWord();
  return {
    when: ({ startsAt, endsAt }: Pick<OwnShift, "startsAt" | "endsAt">) => shiftTimes(startsAt, endsAt),
    where: ({ department, role, zone }: Pick<OwnShift, "department" | "role" | "zone">) =>
      [teamWord(department), role, zone].filter(Boolean).join(" · "),
  };
}

/** The shifts that somebody is on. */
export function OwnShifts({ token, page }: ShiftsProps) {
  const { t } = useVolunteeringLabels();
  return (
    <Card title={t("portal.yourShifts")}>
      {page.shifts.length ? (
        <RecordList>
          {page.shifts.map((shift) => (
            <OwnShiftItem key={shift.assignmentId} {...{ token, page, shift }} />
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("portal.noShifts")}</p>
      )}
    </Card>
  );
}

function OwnShiftItem({ token, page, shift }: ShiftsProps & { shift: OwnShift }) {
  const { t } = useVolunteeringLabels();
  const { when, where } = useShiftText();
  const { confirm, withdraw } = useVolunteerPortalActions(token);
  // Which request is being written; undefined means that no form is open.
  const [asked, ask] = useState<"drop" | "swap">();
  // Pressing the open one closes it, pressing the other switches: from drop, "drop" gives
  // undefined and "swap" gives swap.
  const toggle = (kind: "drop" | "swap") => ask(asked === kind ? undefined : kind);
  // What is to come is judged by date and not by hour, so a shift that began this morning keeps
  // its buttons until the day is over. ISO dates sort as text, which is why plain strings can be
  // compared.
  const { assignmentId, status, request } = shift;
  // Whoever wasn't scanned stays "confirmed".
  const isToCome = (status === "invited" || status === "confirmed") && shift.startsAt.slice(0, 10) >= dayNow();
  // Looser than picking: a shift with some other reason can't be picked in the list of open
  // shifts, yet may be asked for in a swap. These three reasons rule it out there too. If none is
  // left, the swap button doesn't show.
  const others = page.openShifts.filter(
    ({ reason }) => !["already_on_shift", "started", "missing_documents"].includes(reason),
  );
  // A pending request hides the buttons and the form, so there is one request for a shift at a
  // time. An invitation whose day has passed gets no badge, since "pending" would suggest that it
  // can still be answered. The key on ChangeForm makes React mount a new form when somebody
  // switches between drop and swap, rather than keep the other's state.
  return (
    <NamedItem as="li" aria-label={when(shift)} className="tw:flex tw:flex-col tw:gap-3 tw:py-3">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
        <span className="tw:min-w-0 tw:wrap-anywhere">
          <span className="tw:font-medium">{when(shift)}</span>
          <span className="tw:block tw:text-sm tw:text-ink-soft">{where(shift)}</span>
          <ShiftNotes shift={shift} />
        </span>
        {(isToCome || status !== "invited") && (
          <StatusBadge
            status={status}
            texts="eventVolunteering:portal.shiftStatus"
            exceptions={{ invited: "pending" }}
          />
        )}
      </div>
      {request && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <div>
            <p>{t("portal.requestPending")}</p>
            <p className="tw:text-sm tw:text-ink-soft">{t("portal.stillYours")}</p>
          </div>
          <Button
            size="sm"
            variant="tertiary"
            isLoading={withdraw.isPending}
            onClick={() => withdraw.start(request.id)}
          >
            {t("portal.withdraw")}
          </Button>
        </div>
      )}
      {isToCome && !request && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          {status === "invited" && (
            <Button size="sm" isLoading={confirm.isPending} onClick={() => confirm.start(assignmentId)}>
              {t("portal.confirmShift")}
            </Button>
          )}
          <Button size="sm" variant="tertiary" aria-expanded={asked === "drop"} onClick={() => toggle("drop")}>
            {t("portal.dropShift")}
          </Button>
          {others.length > 0 && (
            <Button size="sm" variant="tertiary" aria-expanded={asked === "swap"} onClick={() => toggle("swap")}>
              {t("portal.swapShift")}
            </Button>
          )}
        </div>
      )}
      {isToCome && !request && asked && (
        <ChangeForm key={asked} {...{ token, assignmentId, others }} kind={asked} onSent={() => ask(undefined)} />
      )}
    </NamedItem>
  );
}

interface ChangeFormProps {
  token: string;
  assignmentId: string;
  kind: "drop" | "swap";
  others: VolunteerPage["openShifts"];
  /**
   * Called after the request has gone through; the parent closes the form with it.
   */
  onSent: () => void;
}

function ChangeForm({ token, assignmentId, kind, others, onSent }: ChangeFormProps) {
  const { t } = useVolunteeringLabels();
  const { when, where } = useShiftText();
  const { request } = useVolunteerPortalActions(token);
  // The draft's name holds both the kind and the assignment, so notes for two shifts, or for
  // dropping and swapping the same one, don't mix.
  return (
    <Form
      draftName={`${kind} ${assignmentId}`}
      initialValues={{ swapShiftId: "", note: "" }}
      onSubmit={async ({ swapShiftId, note }) => {
        // Awaited so that a rejection reaches Form and skips onSent, which leaves the form open
        // with what was typed. A drop has no shift to swap for, and its empty string becomes
        // undefined.
        await request({ assignmentId, kind, swapShiftId: swapShiftId || undefined, note: note.trim() });
        onSent();
      }}
    >
      {kind === "swap" && (
        <SelectField
          name="swapShiftId"
          label={t("portal.swapFor")}
          required
          options={others.map((each) => ({
            value: each.id,
            label: [when(each), where(each)].filter(Boolean).join(" · "),
          }))}
        />
      )}
      <TextAreaField name="note" label={t("portal.requestNote")} rows={2} autoResize maxLength={1000} />
      <SubmitButton>{t("portal.sendRequest")}</SubmitButton>
    </Form>
  );
}

/** The shifts with room, and why some of them aren't for them. */
export function OpenShifts({ token, page }: ShiftsProps) {
  const { t } = useVolunteeringLabels();
  const { when, where } = useShiftText();
  const { pick } = useVolunteerPortalActions(token);
  const { openShifts, isPickingLocked } = page;
  // Locked picking comes first: the list stays hidden even if there are open shifts, and the text
  // names the lock rather than a lack of shifts.
  if (isPickingLocked || !openShifts.length)
    return (
      <Card title={t("portal.openShifts")}>
        <p className="tw:text-ink-soft">{t(isPickingLocked ? "portal.pickingLocked" : "portal.noOpenShifts")}</p>
      </Card>
    );
  // A shift with a reason shows that reason in place of its button; one without a translation
  // shows nothing, but still can't be picked. The spinner goes by the id of the pending shift, so
  // the other rows don't spin along. The button's label for screen readers adds the times, because
  // the visible text is the same in each row.
  return (
    <Card title={t("portal.openShifts")} subtitle={t("portal.openShiftsHint")}>
      <RecordList>
        {openShifts.map((shift) => (
          <RecordRow
            key={shift.id}
            title={when(shift)}
            isStacked
            notes={[
              [where(shift), t("portal.placesLeft", { count: shift.placesLeft })].filter(Boolean).join(" · "),
              <ShiftNotes key="notes" shift={shift} />,
            ]}
          >
            {shift.reason ? (
              t(`portal.reasons.${shift.reason}`, "")
            ) : (
              <Button
                size="sm"
                variant="tertiary"
                aria-label={labelled(t("portal.pick"), when(shift))}
                isLoading={pick.pendingInput?.id === shift.id}
                onClick={() => pick.start(shift)}
              >
                {t("portal.pick")}
              </Button>
            )}
          </RecordRow>
        ))}
      </RecordList>
    </Card>
  );
}

/*
 * Shows one shift and lets those who manage the event change it and the places on it. Place steps
 * go through `usePlaceActions`; cancelling, restoring and removing are writes of their own, with a
 * check of the people before cancelling or removing. Putting somebody back can come to a halt over
 * missing documents, which opens a dialog that repeats the step with a reason. Who has to be told
 * of a change is worked out once from the filled places and the supplier, and is reused in the
 * questions asked.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { stages as stageList } from "@/artists/stages";
import { useEventNow } from "@/artists/useEventNow";
import { apiClient } from "@/kernel/api/api-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Part } from "@/kit/layout/Part";
import { showToast } from "@/kit/popups/toast";
import { sentences } from "@/kit/values/sentences";
import { collectionQuery } from "@/workspace/collection-rows";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { organisations as organisationList } from "../organisations";
import { holdsPlace, shifts as shiftList, type RotaShift, type ShiftPlace } from "../shifts";
import { useTeamNames } from "../useTeamNames";
import { isAccepted } from "../volunteers/volunteer-steps";
import { useStaffingLabels } from "./useStaffingLabels";
import { AddPeopleDialog } from "./AddPeopleDialog";
import { OfferList } from "./OfferList";
import { MissingDocumentsDialog } from "./MissingDocumentsDialog";
import { OfferShiftDialog } from "./OfferShiftDialog";
import { rotaPath, shiftOffersQuery, type MissingDocumentsPerson } from "./rota";
import { usePlaceActions } from "./usePlaceActions";
import { useRotaDay } from "./useRotaDay";
import { useShiftPeople } from "./useShiftPeople";

interface ShiftDrawerProps {
  eventId: string;
  canManage: boolean;
  /**
   * Follows the loaded rows, so it can change while the drawer is open. RotaView keys the drawer
   * by the shift's id, so another shift starts with fresh state.
   */
  shift: RotaShift;
  onEdit: () => void;
  onClose: () => void;
}

/** A shift with the people on it, whom else it was offered, and all that is known of it. */
export function ShiftDrawer({ eventId, canManage, shift, onEdit, onClose }: ShiftDrawerProps) {
  const { t, format, when, errorMessage } = useStaffingLabels();
  const { departmentLabel } = useTeamNames();
  const { shifts, dayOf, setFilters } = useRotaDay();
  // Compared as text below: the first ten characters are its date, and the whole is held against
  // `endsAt`, so both need the same format. A shift ending at 18:00 takes arrivals at 17:59 but no
  // longer at 18:00 sharp.
  const now = useEventNow();
  const stage = useCollection(stageList).rows.find(({ id }) => id === shift.stageId);
  const offers = useQuery(shiftOffersQuery(eventId, shift.id));
  const { volunteers, passes, phoneOf } = useShiftPeople(eventId, shift.assignments, canManage);
  // Only those who run the event may read the organisations.
  const organisations = useQuery({
    ...collectionQuery(organisationList, eventId),
    enabled: canManage && !!shift.organisationId,
  });
  // Undefined without a supplier, without the right to read it, or until the list has loaded. The
  // sentence about telling the supplier is then left out.
  const supplier = organisations.data?.find(({ id }) => id === shift.organisationId);
  const { add, setStatus } = usePlaceActions(eventId);
  // The place being put back, together with the people whom `add` returned for their missing
  // documents. Both are needed, as confirming the dialog runs `putBack` again for the same place.
  const [stopped, setStopped] = useState<{ place: ShiftPlace; people: MissingDocumentsPerson[] }>();
  const [opened, setOpened] = useState<"people" | "offer">();
  const isCancelled = shift.status === "cancelled";
  /** Nobody comes days before, and whoever is entered after the shift needs their real times: see its hours. */
  const canArrive = dayOf(shift) <= now.slice(0, 10) && shift.endsAt > now;
  // Nobody is put on it any more once a colleague has cancelled it.
  if (isCancelled && opened) setOpened(undefined);
  // Empty parts drop out: "Bar" and "North" give "Bar · North", while "Bar" without a zone is just
  // "Bar".
  const label = [shift.role, shift.zone].filter(Boolean).join(" · ") || t("rota.noRole");

  // True once anybody has checked in. Removing the shift then warns about hours instead of saying
  // whom to tell.
  const isWorked = shift.assignments.some(({ checkedInAt }) => checkedInAt);
  const tellSupplier = supplier && t("rota.tellSupplier", { name: supplier.name });
  // Nobody on the shift and no supplier leaves this empty, so the questions end with their own
  // text.
  const toTell = sentences(shift.filled > 0 && t("rota.tellThem"), tellSupplier);
  /** Whoever a colleague has just put on it would hear of nothing, and come in vain. */
  const checkPeople = () =>
    checkUnchanged(collectionQuery(shiftList, eventId), [shift], (rows) =>
      rows.flatMap(({ id, filled }) => (id === shift.id ? [filled] : [])),
    );
  // One write serves both directions: `true` cancels and `false` restores, and the same value
  // reaches `write`, `confirm` and `onSuccess`.
  const setCancelled = useWrite({
    async write(cancels: boolean) {
      // The check's result isn't used, so it can stop the cancelling only by throwing. It compares
      // the number of filled places: if the drawer shows 4 and a colleague has made it 5, the
      // question named too few people. Restoring takes nobody's place away, so it goes ahead
      // unchecked.
      if (cancels) await checkPeople();
      return apiClient.post(`${rotaPath(eventId)}/${shift.id}/${cancels ? "cancel" : "restore"}`);
    },
    // Restoring gives no question, as it can be undone by cancelling again.
    confirm: (cancels) =>
      cancels
        ? {
            title: t("rota.cancel.title"),
            message: sentences(t("rota.cancel.body", { count: shift.filled }), toTell),
            confirmLabel: t("rota.cancel.confirm"),
            cancelLabel: t("rota.cancel.keep"),
            tone: "danger",
          }
        : undefined,
    // Speaks up after restoring alone: when cancelling, the question has already said whom to
    // tell.
    onSuccess(_, cancels) {
      // Differs from `toTell` in its first part: people who were on the cancelled shift need to be
      // sent it again. With neither people nor supplier, no toast appears.
      const toSend = sentences(shift.filled > 0 && t("rota.cancel.sendAgain"), tellSupplier);
      if (!cancels && toSend) showToast(toSend, "info");
    },
    refreshes: { path: rotaPath(eventId) },
    failure: errorMessage,
  });

  const remove = useWrite({
    // The order counts: a failed check throws before the filters or the row are touched, so the
    // drawer stays open on the shift.
    async write() {
      await checkPeople();
      // Its day stays, also without other shifts: its people are still to be told.
      setFilters({ day: dayOf(shift), shift: "" });
      // Not awaited, so this write is over, and the drawer closed, before the removal has
      // finished. A failure of the removal itself doesn't pass through `failure` below.
      void shifts.remove(shift);
    },
    confirm: {
      title: t("rota.remove.title"),
      message: sentences(t("rota.remove.body", { count: shift.filled }), isWorked ? t("rota.remove.hours") : toTell),
      confirmLabel: t("rota.remove.confirm"),
      tone: "danger",
    },
    failure: errorMessage,
  });

  /** Not volunteers who were declined, nor an outside team's people whose pass was revoked: the gate stops them. */
  function canComeBack({ personKind, personId }: ShiftPlace): boolean {
    // A place without a person's id was entered by name, so there is no record that could speak
    // against it.
    if (!personId) return true;
    // While the volunteers aren't loaded this is false, so the step is missing from the menu until
    // they are known. Passes below work the same way.
    if (personKind === "volunteer") return !!volunteers?.some((each) => each.id === personId && isAccepted(each));
    if (personKind === "pass")
      return !!passes?.some(({ id, status }) => id === personId && !/^(revoked|declined)$/.test(status));
    return true;
  }
  /** Whoever lacks a document needs a reason, as when they are added. */
  async function putBack(place: ShiftPlace, reason?: string) {
    // Without a record there are no documents to ask for, so the place is simply set to confirmed
    // instead of being added anew.
    if (!place.personId) return setStatus({ place, status: "confirmed" });
    // `add` takes a list, here with one place, and returns those who were held back for missing
    // documents. The first try goes without a reason; the second brings the one given in the
    // dialog.
    const people = await add({ shiftId: shift.id, people: [place], reason });
    // Opens the dialog when somebody was held back, and closes it after a second try that went
    // through, as the list is then empty.
    setStopped(people.length ? { place, people } : undefined);
  }
  // The row's menu for one place. Steps that don't apply are `false` in the list, so its order
  // stays the same whichever are left.
  const stepsOf = (place: ShiftPlace): Actions => {
    // `start` suits a click, while `putBack` calls `setStatus` itself and passes on the promise.
    const step = (status: ShiftPlace["status"], text: string, isOffered: boolean) =>
      isOffered && { label: t(`rota.places.${text}`), onClick: () => setStatus.start({ place, status }) };
    // Still expected, not yet arrived. Somebody confirmed can be marked as here while `canArrive`
    // holds, as a no-show, or be taken off. Somebody invited can be confirmed as well. Once
    // checked in, no-show is the one of these steps that remains.
    const isAhead = place.status === "invited" || place.status === "confirmed";
    return [
      step("confirmed", "confirm", place.status === "invited"),
      step("checked_in", "here", isAhead && canArrive),
      step("no_show", "noShow", isAhead || place.status === "checked_in"),
      !holdsPlace(place) &&
        canComeBack(place) && {
          label: t("rota.places.putBack"),
          // A click has nobody to hand a rejection to, so it is caught here; otherwise it would
          // surface as an unhandled one. The dialog's `onConfirm` does get the promise, with its
          // rejection.
          onClick: () => void putBack(place).catch(() => {}),
        },
      step("removed", "takeOff", isAhead),
    ];
  };
  // Null means that no rate was set. A rate of 0 is still formatted as money, so it is shown
  // rather than dropped with the empty details.
  const rate = shift.hourlyRateCents;
  // The keys double as the names of the `rota.form` texts, so renaming one here needs a text of
  // that name. Their order is the order on screen, and empty values are skipped there.
  const details = Object.entries({
    stage: stage?.name,
    skill: shift.skill,
    minAge: shift.minAge,
    rate: rate === null ? null : format.money(rate, shift.hourlyRateCurrency ?? ""),
  });
  // Whoever holds a place comes first.
  const places = [...shift.assignments.filter(holdsPlace), ...shift.assignments.filter((each) => !holdsPlace(each))];

  return (
    <Drawer
      open
      isBodyTabStop
      title={label}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        canManage && (
          <>
            <RowMenu
              name={label}
              actions={[
                isCancelled
                  ? { label: t("rota.cancel.restore"), onClick: () => setCancelled.start(false) }
                  : { label: t("rota.cancel.open"), variant: "danger", onClick: () => setCancelled.start(true) },
                { label: t("rota.remove.open"), variant: "danger", onClick: () => remove.start() },
              ]}
            />
            <Button variant="tertiary" onClick={onEdit}>
              {t("actions.edit")}
            </Button>
          </>
        )
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={shift.status} texts="eventStaffing:shiftStatuses" />
        <span className="tw:font-medium">{when(shift)}</span>
      </div>

      <Part title={t("rota.filledOf", { filled: shift.filled, needed: shift.headcountNeeded })}>
        {!places.length && <p className="tw:text-ink-soft">{t("rota.nobodyYet")}</p>}
        <RecordList>
          {places.map((place) => (
            <RecordRow
              key={place.assignmentId}
              title={place.personName}
              isStacked
              notes={[
                phoneOf(place),
                place.stillComing.askedAt && t(`rota.stillComing.${place.stillComing.answer ?? "waiting"}`),
                place.missingReason && t("rota.places.missingReason", { reason: place.missingReason }),
              ]}
              rowMenu={canManage && stepsOf(place)}
            >
              <StatusBadge
                status={place.status}
                texts="eventStaffing:placeStatuses"
                exceptions={{ declined: "danger" }}
              />
            </RecordRow>
          ))}
        </RecordList>
        {canManage && !isCancelled && (
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            <Button
              size="sm"
              variant="tertiary"
              startIcon={<Icon name="plus" size={14} />}
              onClick={() => setOpened("people")}
            >
              {t("rota.people.open")}
            </Button>
            {shift.openPlaces > 0 && (
              <Button
                size="sm"
                variant="tertiary"
                startIcon={<Icon name="send" size={14} />}
                onClick={() => setOpened("offer")}
              >
                {t("eventPeople:send.title")}
              </Button>
            )}
          </div>
        )}
      </Part>

      {!!offers.data?.length && (
        <Part title={t("rota.offered")}>
          <OfferList {...{ eventId, canManage }} offers={offers.data} />
        </Part>
      )}

      <DefinitionList>
        <DefinitionItem label={t("rota.form.department")}>{departmentLabel(shift.department)}</DefinitionItem>
        {details.map(
          ([name, value]) =>
            !!value && (
              <DefinitionItem key={name} label={t(`rota.form.${name}`)}>
                {value}
              </DefinitionItem>
            ),
        )}
        {canManage && shift.organisationId && (
          <DefinitionItem label={t("rota.form.organisation")}>{supplier?.name}</DefinitionItem>
        )}
      </DefinitionList>
      {shift.notes && <p className="tw:wrap-anywhere tw:whitespace-pre-line">{shift.notes}</p>}
      <RecordPeople kind="shift" id={shift.id} label={label} version={shift.version} />

      {opened === "people" && <AddPeopleDialog eventId={eventId} shift={shift} onClose={() => setOpened(undefined)} />}
      <MissingDocumentsDialog
        people={stopped?.people ?? null}
        onClose={() => setStopped(undefined)}
        onConfirm={(reason) => putBack(stopped!.place, reason)}
      />
      <OfferShiftDialog
        eventId={eventId}
        shiftId={opened === "offer" ? shift.id : undefined}
        onClose={() => setOpened(undefined)}
      />
      {setCancelled.dialog}
      {remove.dialog}
    </Drawer>
  );
}

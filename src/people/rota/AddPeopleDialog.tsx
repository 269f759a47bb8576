/*
 * Lets the user tick candidates for one shift and puts them on it. Pressing the button first
 * compares the ticked people and the open places with the latest data, and stops once with a
 * warning if either got worse. What the save returns decides the rest: an empty list closes the
 * dialog, and a list of people opens a second dialog for a reason, which runs the same save again
 * with that reason.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { showToast } from "@/kit/popups/toast";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import type { RotaShift } from "../shifts";
import { useStaffingLabels } from "./useStaffingLabels";
import { CandidateList, isSamePerson } from "./CandidateList";
import { MissingDocumentsDialog } from "./MissingDocumentsDialog";
import { candidatesQuery, type Candidate, type MissingDocumentsPerson } from "./rota";
import { usePlaceActions } from "./usePlaceActions";

interface AddPeopleDialogProps {
  eventId: string;
  shift: RotaShift;
  onClose: () => void;
}

/** Puts people on a shift. Who clashes is marked, and who lacks a document needs a reason. */
export function AddPeopleDialog({ eventId, shift, onClose }: AddPeopleDialogProps) {
  const { t, when, clashText } = useStaffingLabels();
  const candidates = useQuery(candidatesQuery(eventId, shift.id));
  // Holds each candidate as they were when ticked, so that their clashes can be compared with the
  // latest list.
  const [chosen, setChosen] = useState<Candidate[]>([]);
  const [stopped, setStopped] = useState<MissingDocumentsPerson[] | null>(null);
  // The number of open places last reckoned with. It differs from the shift's own number when that
  // has changed since.
  const [openPlaces, setOpenPlaces] = useState(shift.openPlaces);
  const { add } = usePlaceActions(eventId);

  /** Whoever was free when they were ticked may be on a colleague's shift by now, and far down the list. */
  function tellNewClashes(): boolean {
    // Keeps the order of the ticked people, so the index below finds the same person in both
    // lists. Somebody who is no longer among the candidates stays as ticked.
    const now = chosen.map((each) => candidates.data?.find((one) => isSamePerson(one, each)) ?? each);
    // Compares numbers of clashes: a person ticked with one clash who has two now gets both named
    // in the warning.
    const added = now.flatMap(({ clashes }, place) => (clashes.length > chosen[place]!.clashes.length ? clashes : []));
    setChosen(now);
    if (added.length) showToast(sentences(...added.map(clashText)), "warning");
    return added.length > 0;
  }

  /** A colleague may have given the same places to others. */
  function tellPlacesGone(): boolean {
    // With 3 people ticked and 3 places seen, a drop to 2 places warns. The next line then stores
    // 2, so a second press goes through. Ticking more people than the places already seen doesn't
    // warn.
    const areGone = chosen.length > shift.openPlaces && chosen.length <= openPlaces;
    setOpenPlaces(shift.openPlaces);
    if (areGone) showToast(t("errors.conflict"), "warning");
    return areGone;
  }

  async function put(reason?: string) {
    // Each check stores what it has just seen, so pressing again goes on unless something changed
    // in between. When the first one warns, the places aren't looked at until the next press.
    if (tellNewClashes() || tellPlacesGone()) return;
    const lacking = await add({ shiftId: shift.id, people: chosen, reason });
    if (lacking.length) setStopped(lacking);
    else onClose();
  }

  return (
    <BaseModal
      isOpen
      title={t("rota.people.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button
            disabled={!chosen.length}
            data-confirms
            isLoading={add.isPending}
            onClick={() => void put().catch(() => {})}
          >
            {chosen.length ? t("rota.people.add", { count: chosen.length }) : t("rota.people.open")}
          </Button>
        </>
      }
      additionalContent={
        <MissingDocumentsDialog people={stopped} onClose={() => setStopped(null)} onConfirm={(reason) => put(reason)} />
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <p className="tw:text-ink-soft">
          {when(shift)} · {t("rota.filledOf", { filled: shift.filled, needed: shift.headcountNeeded })}
        </p>
        <LoadState of={candidates}>
          {(people) => (
            <CandidateList
              eventId={eventId}
              candidates={people}
              chosen={chosen}
              onChange={setChosen}
              nobody={t("rota.people.nobody")}
            />
          )}
        </LoadState>
      </div>
    </BaseModal>
  );
}

/*
 * Offers one shift to several people at once. The candidates come in a single list, which is split
 * here: those without a reason to be left out can be ticked, and the others are listed below with
 * their reason. Sending passes the shift and the ticked people on, and the dialog closes once that
 * has succeeded.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { useCollection } from "@/workspace/useCollection";
import { shifts as shiftList } from "../shifts";
import { usePeopleLabels } from "../usePeopleLabels";
import { useTeamNames } from "../useTeamNames";
import { CandidateList } from "./CandidateList";
import { candidatesQuery, type Candidate } from "./rota";
import { useShiftOfferActions } from "./useShiftOfferActions";

interface OfferShiftDialogProps {
  eventId: string;
  /** Open while there is one. */
  shiftId: string | undefined;
  /**
   * Called on cancel and after a successful send. The parent should then clear the shift's id,
   * which is what closes the dialog.
   */
  onClose: () => void;
}

/**
 * The key mounts a new dialog for each shift, so people ticked for one shift are never carried
 * over to another. Without an id nothing is mounted and no candidates are fetched.
 */
export const OfferShiftDialog = ({ shiftId, ...rest }: OfferShiftDialogProps) =>
  shiftId ? <OpenOfferDialog key={shiftId} shiftId={shiftId} {...rest} /> : null;

/** Chooses who is offered a shift. The first to accept gets the place. */
function OpenOfferDialog({ eventId, shiftId, onClose }: OfferShiftDialogProps & { shiftId: string }) {
  const { t, when } = usePeopleLabels();
  // May be undefined, for instance before the shifts have loaded. The line that describes the
  // shift and the note on age are then left out, while the candidates can still load by id.
  const shift = useCollection(shiftList).rows.find(({ id }) => id === shiftId);
  const candidates = useQuery(candidatesQuery(eventId, shiftId));
  // Kept when sending fails, so the user can try again without ticking everybody anew.
  const [chosen, setChosen] = useState<Candidate[]>([]);
  const { teamLabel } = useTeamNames();
  const { send } = useShiftOfferActions(eventId);
  // Empty until the candidates arrive, which hides the section below. The list of checkboxes gets
  // these people too, though only to compare names: if one of two namesakes is left out, the other
  // is still shown with an address.
  const leftOut = (candidates.data ?? []).filter((person) => person.leftOut);

  // A failed send ends in the empty handler and leaves the dialog open. A reason for leaving
  // somebody out that has no text of its own falls back to the general one, and the note about
  // email appears if at least one person was left out for "no_email".
  return (
    <BaseModal
      isOpen
      title={t("send.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button
            disabled={!chosen.length}
            data-confirms
            isLoading={send.isPending}
            onClick={() => void send({ shiftId, people: chosen }).then(onClose, () => {})}
          >
            {chosen.length ? t("send.confirm", { count: chosen.length }) : t("send.title")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <EventOffNotice />
        {shift && (
          <strong className="tw:font-medium">
            {[teamLabel(shift.department ?? ""), shift.role, when(shift)].filter(Boolean).join(" · ")}
          </strong>
        )}
        <p className="tw:text-ink-soft">
          {t("send.intro")} {shift?.minAge ? t("notes.ageCheck") : ""}
        </p>
        <LoadState of={candidates}>
          {(people) => (
            <CandidateList
              eventId={eventId}
              candidates={people.filter((person) => !person.leftOut)}
              leftOut={leftOut}
              chosen={chosen}
              onChange={setChosen}
              nobody={t("send.nobody")}
            />
          )}
        </LoadState>
        {leftOut.length > 0 && (
          <details>
            <summary className="tw:cursor-pointer tw:font-medium">
              {t("leftOut.title")} ({leftOut.length})
            </summary>
            <ul className="tw:mt-2 tw:flex tw:flex-col tw:gap-1.5">
              {leftOut.map((person) => (
                <li key={`${person.personKind} ${person.personId}`}>
                  {person.personName}{" "}
                  <span className="tw:text-ink-soft">{t([`leftOut.${person.leftOut}`, "leftOut.other"])}</span>
                </li>
              ))}
            </ul>
            {leftOut.some((person) => person.leftOut === "no_email") && (
              <p className="tw:mb-0 tw:text-sm tw:text-ink-soft">{t("notes.emailOnly")}</p>
            )}
          </details>
        )}
      </div>
    </BaseModal>
  );
}

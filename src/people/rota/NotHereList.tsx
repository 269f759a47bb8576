/*
 * Shows a warning with the people who haven't arrived, and gives managers two ways to settle each
 * one. Either the person is checked in after all, which is saved at once, or they are marked as
 * not arrived after a confirmation. In the second case the shift's id goes to the parent, which
 * can then look for cover.
 */
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Callout } from "@/kit/status/Callout";
import { NotedCell } from "@/kit/table/NotedCell";
import type { RotaViewProps } from "./RotaSection";
import { usePeopleLabels } from "../usePeopleLabels";
import { useTeamNames } from "../useTeamNames";
import type { NotHerePlace } from "./rota";
import { usePlaceActions } from "./usePlaceActions";
import { useShiftOfferActions } from "./useShiftOfferActions";
import { useShiftPeople } from "./useShiftPeople";

interface NotHereListProps extends RotaViewProps {
  places: NotHerePlace[];
  /** Gets the shift that has an open place now. */
  onFindCover: (shiftId: string) => void;
}

/** Who should be on site by now, and isn't. */
export function NotHereList({ eventId, places, canManage, onFindCover }: NotHereListProps) {
  const { t, when } = usePeopleLabels();
  const { teamLabel } = useTeamNames();
  // The marked place tells which row's button shows that it is loading, so the others stay as they
  // are.
  const { markNotArrived, markedPlace } = useShiftOfferActions(eventId);
  const { setStatus } = usePlaceActions(eventId);
  const { phoneOf } = useShiftPeople(eventId, places, canManage);
  // The confirmation only appears because its dialog is rendered at the end of the callout.
  const question = useConfirm();

  // Confirms, marks, then asks for cover, in that order: the place has to be given up before
  // somebody else can be found for it.
  async function cover(place: NotHerePlace) {
    const isSure = await question.confirm({
      title: t("notHere.confirmTitle", { name: place.personName }),
      message: t("notHere.confirmBody"),
      confirmLabel: t("notHere.confirm"),
    });
    // Cover is looked for only once the mark is saved. The empty second handler ends a failed save
    // here, as the click handler doesn't wait for this promise and the rejection would go
    // unhandled.
    if (isSure)
      await markNotArrived(place).then(
        () => onFindCover(place.shiftId),
        () => {},
      );
  }

  // Under the name stands the first of zone, role and team that is filled: a place with zone "Gate
  // 2" and role "Steward" shows only "Gate 2". Without the right to manage, the list has no
  // buttons.
  return (
    <Callout iconName="warning" role="status" data-walkthrough="em-offers-not-here">
      <strong>{t("notHere.title", { count: places.length })}</strong>
      <ul className="tw:mt-2 tw:flex tw:flex-col tw:gap-3">
        {places.map((place) => (
          <NamedItem
            key={place.assignmentId}
            as="li"
            aria-label={place.personName}
            className="tw:flex tw:flex-wrap tw:items-center tw:gap-2"
          >
            <div className="tw:min-w-0 tw:grow">
              <NotedCell
                notes={[when(place), place.zone || place.role || teamLabel(place.department ?? ""), phoneOf(place)]}
              >
                {place.personName}
              </NotedCell>
            </div>
            {canManage && (
              <>
                <Button
                  size="sm"
                  variant="tertiary"
                  data-confirms
                  onClick={() => setStatus.start({ place, status: "checked_in" })}
                >
                  {t("eventStaffing:rota.places.here")}
                </Button>
                <Button
                  size="sm"
                  variant="tertiary"
                  wraps
                  isLoading={markedPlace?.assignmentId === place.assignmentId}
                  onClick={() => void cover(place)}
                >
                  {t("notHere.markAndCover")}
                </Button>
              </>
            )}
          </NamedItem>
        ))}
      </ul>
      {question.dialog}
    </Callout>
  );
}

/*
 * Draws the pass that is open at a desk: its holder, zones and days, whatever needs a look, and
 * the food needs, with the desk's own actions below as children. Each item to check can bring the
 * button that settles it, such as taking a photo or recording an induction. Those buttons and the
 * food dialog do their own saving and hand back a whole new card, which goes up through
 * `onChange`. The component keeps no copy of the card, so a change shows once the parent passes
 * the new one down.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusDot } from "@/kit/badges/StatusDot";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { zoneColour } from "@/people/zone-colours";
import { laterDialog } from "@/portals/later-dialog";
import type { DeskPassCard, PassDeskKind } from "../transport/desk-transport";
import { DeskDietaryNeeds } from "./DeskDietaryNeeds";
import { RecordInductionButton } from "./RecordInductionButton";
import { SendVolunteerPageButton } from "./SendVolunteerPageButton";
import { hasSaidNeeds, itemsToCheck } from "./verdict";

// Only whoever is signed in takes photos: a desk behind a link does without their code.
const TakePhotoButton = whenWanted(async () => (await import("./TakePhotoButton")).TakePhotoButton);
/**
 * Its code is fetched apart from the card, so a desk that never opens the dialog needn't load it
 * with the card.
 */
const FoodNeedsDialog = laterDialog(async () => (await import("./FoodNeedsDialog")).FoodNeedsDialog);

interface PassCardProps {
  /**
   * Without it, the buttons for taking a photo and for sending the volunteer's page aren't drawn.
   * Recording an induction and the food needs work either way.
   */
  eventId?: string;
  /** The desk on which it lies. */
  kind: PassDeskKind;
  card: DeskPassCard;
  /**
   * Receives the complete card, not just the changed fields, and the parent has to put it in place
   * of the old one.
   */
  onChange: (card: DeskPassCard) => void;
  /** The desk's field is ready for the next scan again. */
  onSettled: () => void;
  /** What the desk does with it. */
  children?: ReactNode;
}

/** Who holds a pass, where it lets them in, and what is to be sorted out first. */
export function PassCard({ eventId, kind, card, onChange, onSettled, children }: PassCardProps) {
  const { t } = useTranslation(["eventDesk", "eventCrewMeals"]);
  const format = useFormat();
  // The dialog stays in the tree and is opened by this flag alone, so closing it leaves the card
  // as it is.
  const [isFoodOpen, setFoodOpen] = useState(false);
  const { personName, role, groupName, organisation, passTypeName, zones, validDates } = card;
  // Tells "has no needs" from "hasn't been asked", which look the same in an empty record. If they
  // have answered, the needs are prominent and the button offers a change. If not, the button
  // offers to record them and a line says that nothing is known.
  const hasSaid = hasSaidNeeds(card);
  // The block of zones and days is left out if both are empty. With zones but no dates it says
  // that the pass holds every day; with two dates it names both. An item whose code has no text
  // gets the general one, and no button.
  return (
    <SurfaceCard as="article" aria-label={personName} className="tw:flex tw:flex-col tw:gap-5">
      <div className="tw:flex tw:items-start tw:gap-4">
        <InlineAvatar name={personName} imageUrl={card.photoUrl} size={88} shape="rounded" ariaHidden />
        <div className="tw:min-w-0">
          <h2 className="tw:text-xl tw:font-semibold tw:wrap-anywhere">{personName}</h2>
          <p className="tw:text-ink-soft tw:wrap-anywhere">
            {[role, groupName || organisation].filter(Boolean).join(" · ")}
          </p>
          <p className="tw:mt-1 tw:font-medium tw:wrap-anywhere">{passTypeName}</p>
        </div>
      </div>
      {(zones.length > 0 || validDates.length > 0) && (
        <div className="tw:flex tw:flex-col tw:gap-2">
          <ul className="tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1.5 tw:empty:hidden">
            {zones.map(({ name, colour }) => (
              <li key={name} className="tw:flex tw:items-center tw:gap-1.5">
                <StatusDot color={zoneColour(colour)} /> {name}
              </li>
            ))}
          </ul>
          <p className="tw:text-sm tw:text-ink-soft">
            {validDates.length ? format.and(validDates.map((day) => format.day(day))) : t("card.everyDay")}
          </p>
        </div>
      )}
      {itemsToCheck(card).map(({ code }) => (
        <div key={code} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <Badge
            variant="pending"
            iconName="warning"
            wrapText
            text={t(`blockers.${code}.title`, { defaultValue: t("blockers.other") })}
          />
          {code === "photo_missing" && eventId && (
            <TakePhotoButton
              eventId={eventId}
              card={card}
              onTaken={(now) => {
                // The new card no longer lists the missing photo, so this button goes away with
                // its item once the parent has taken it over.
                onChange(now);
                // Among the changes made on this card, a new photo is the one that also frees the
                // desk's field. Inductions and food needs just pass the card up.
                onSettled();
              }}
            />
          )}
          {code === "induction_missing" && (
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {/* Only whoever is signed in may send it. */}
              {eventId && card.volunteerId && (
                <SendVolunteerPageButton eventId={eventId} volunteerId={card.volunteerId} name={personName} />
              )}
              <RecordInductionButton {...{ eventId, kind, card }} onRecorded={onChange} />
            </div>
          )}
        </div>
      ))}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
        <DeskDietaryNeeds card={card} prominent={hasSaid} />
        <Button variant="tertiary" size="sm" onClick={() => setFoodOpen(true)}>
          {t(hasSaid ? "eventCrewMeals:foodNeeds.change" : "eventCrewMeals:foodNeeds.record")}
        </Button>
        {!hasSaid && <p className="tw:text-ink-soft">{t("eventCrewMeals:foodNeeds.notSaid")}</p>}
      </div>
      {children}
      <FoodNeedsDialog
        isOpen={isFoodOpen}
        eventId={eventId}
        card={card}
        onRecorded={onChange}
        onClose={() => setFoodOpen(false)}
      />
    </SurfaceCard>
  );
}

/*
 * Shows the first tab of an artist's profile: the facts of the booking, its sets and notes, and
 * beside them requirements, travel, passports and the latest activity. The facts are gathered as
 * pairs of label and value, and LabeledValue leaves out those without a value, so a condition that
 * fails simply removes its row. The workspace's permissions decide about the fee, editing, the
 * travel search and the imported details. Editing opens BookingForm on top of the page.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { accommodations } from "@/travel/accommodations";
import { ActivityList } from "@/workspace/ActivityList";
import { NotesAbout } from "@/workspace/NotesAbout";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import { ImportedDetails } from "../documents/ImportedDetails";
import { ArtistPassports } from "./ArtistPassports";
import { BookingForm } from "./BookingForm";
import { travelFacts } from "./module-facts";
import { RequirementsSummary } from "./RequirementsSummary";
import { TravelSearch } from "./TravelSearch";
import { useActs } from "./useActs";
import { useArtistActivity } from "./useArtistActivity";

/**
 * The card takes the first entries as they come, so it counts on useArtistActivity to put the
 * newest first.
 */
const LATEST = 4;

interface ArtistOverviewProps {
  artist: ArtistBooking;
  /** The profile's address without its tab. */
  path: string;
}

export function ArtistOverview({ artist, path }: ArtistOverviewProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists" });
  const format = useFormat();
  const navigate = useNavigate();
  const { permissions } = useWorkspace();
  const { setsOf, placeOfSet } = useActs();
  const places = useCollection(accommodations).rows;
  const activity = useArtistActivity(artist.id);
  const [isEditing, setEditing] = useState(false);
  // The word in stay decides what the accommodation row says, and custom is the free text that
  // goes with it.
  const { stay, custom } = travelFacts(artist);
  // Undefined when no place has the id, for instance while the places are still loading. The
  // accommodation row then shows the general word for a booked stay instead of a name.
  const place = places.find(({ id }) => id === artist.accommodationId);
  const { performanceFeeCurrency: currency } = artist;
  // The booking keeps decimal amounts while format.money takes minor units, so 1500.50 in GBP is
  // passed on as 150050. Zero or less gives false, and the row is left out.
  const money = (amount: number) => amount > 0 && format.money(decimalToMinor(amount, currency), currency);

  // False, null, undefined and empty text leave a row out, while a 0 is shown, as for a guest list
  // of 0. The accommodation row takes the first value that holds: with stay "custom" it is the
  // typed text, with "booked" the place's name, and otherwise, or when that text or name is
  // missing, the translation for stay. A pending stay has no row. The labels are also the React
  // keys, so no two facts may share one.
  const facts: [string, string | number | false | null | undefined][] = [
    [t("form.performanceType"), artist.performanceType],
    [t("form.fee"), permissions.canViewFinance && money(artist.performanceFeeAmount)],
    [t("form.party"), artist.travelPartySize],
    [t("form.guestList"), artist.guestList],
    [
      t("stay.accommodation"),
      stay !== "pending" &&
        ((stay === "custom" && custom) || (stay === "booked" && place?.name) || t(`travel.${stay}`)),
    ],
    [
      t("form.nights"),
      artist.checkInDate && artist.checkOutDate && format.dayRange(artist.checkInDate, artist.checkOutDate),
    ],
    [t("form.stayWishes"), artist.accommodationRequirements],
    [t("form.flights"), artist.flightRequirements],
    [t("form.ground"), artist.groundTransportRequirements],
    [t("form.billing"), artist.billing],
    [t("form.specialClauses"), artist.specialClauses],
    [t("form.contactName"), artist.primaryContactName],
    [t("form.contactEmail"), artist.primaryContactEmail],
    [t("form.contactPhone"), artist.primaryContactPhone],
  ];
  // The card for the sets is left out when there are none. Each set's label joins its place and
  // its type and skips whichever is empty.
  const sets = setsOf(artist);

  // RequirementsSummary names a module, and the page goes to that name below path, so the module
  // names have to agree with the addresses of the profile's tabs. BookingForm is mounted only
  // while editing, so each opening starts afresh from the artist and keeps nothing from a
  // cancelled edit.
  return (
    <>
      <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-[3fr_2fr]">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <Card
            title={t("booking")}
            contentClassName="tw:flex tw:flex-col tw:gap-4"
            rightAction={
              permissions.canEditArtists && (
                <Button size="sm" variant="tertiary" onClick={() => setEditing(true)}>
                  {t("editBooking")}
                </Button>
              )
            }
          >
            <DefinitionList>
              {facts.map(([label, value]) => (
                <LabeledValue key={label} label={label} value={value} />
              ))}
            </DefinitionList>
            <RecordPeople kind="talent_booking" id={artist.id} label={artist.name} version={artist.version} />
          </Card>
          {sets.length > 0 && (
            <Card title={t("sets")}>
              <DefinitionList layout="rows">
                {sets.map((set) => (
                  <DefinitionItem key={set.id} label={[placeOfSet(set), set.setType].filter(Boolean).join(" · ")}>
                    {format.venueDay(set.date)} · {format.clockRange(set.startTime, set.endTime)}
                  </DefinitionItem>
                ))}
              </DefinitionList>
            </Card>
          )}
          <NotesAbout subject={{ type: "artist", artistId: Number(artist.id) }} />
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <RequirementsSummary
            technicalRequirements={artist.technicalRequirements}
            hospitalityRider={artist.hospitalityRider}
            cateringRequirements={artist.cateringRequirements}
            onOpenModule={(module) => void navigate(`${path}/${module}`)}
          />
          {permissions.canEditArtists && <TravelSearch artist={artist} />}
          <ArtistPassports artist={artist} />
          {activity.length > 0 && (
            <Card title={t("activity.latest")}>
              <ActivityList entries={activity.slice(0, LATEST)} />
            </Card>
          )}
        </div>
      </div>
      {permissions.canViewExtractedData && <ImportedDetails artist={artist} />}
      {isEditing && <BookingForm artist={artist} onClose={() => setEditing(false)} />}
    </>
  );
}

/**
 * The value may be false or null so that the facts can be written as conditions with && and passed
 * on unchanged.
 */
interface LabeledValueProps {
  label: string;
  value?: string | number | false | null;
}

/** Nothing where there is no value. */
const LabeledValue = ({ label, value }: LabeledValueProps) =>
  value || value === 0 ? <DefinitionItem label={label}>{value}</DefinitionItem> : null;

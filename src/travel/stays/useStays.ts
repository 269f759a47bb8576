import { useTranslation } from "react-i18next";
import { artists as artistList } from "@/artists/artists";
import { notifySuccess } from "@/kernel/store/notices";
import { crew as crewList } from "@/people/crew";
import { useCollection } from "@/workspace/useCollection";
import { staysOf, type Stay } from "./stays";

export type StayDates = Pick<Stay, "accommodationId" | "checkInDate" | "checkOutDate">;

/** Who stays where, and the way to change it. */
export function useStays() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays.toasts" });
  const artists = useCollection(artistList);
  const crew = useCollection(crewList);

  async function place({ kind, personId }: Stay, stay: StayDates): Promise<void> {
    const artist = artists.rows.find(({ id }) => id === personId);
    const member = crew.rows.find(({ id }) => id === personId);
    if (kind === "artist" && artist) await artists.change(artist, stay);
    if (kind === "crew" && member) await crew.change(member, stay);
    notifySuccess(t(`${kind}${stay.accommodationId ? "Assigned" : "Removed"}`));
  }

  return { stays: staysOf(artists.rows, crew.rows), place };
}

import { useTranslation } from "react-i18next";
import { artists as artistList } from "@/artists/artists";
import { notifySuccess } from "@/kernel/store/notices";
import { crew as crewList } from "@/people/crew";
import { useCollection } from "@/workspace/useCollection";
import { staysOf, type Stay } from "./stays";

type StayDates = Pick<Stay, "accommodationId" | "checkInDate" | "checkOutDate">;

/** Who stays where, and the way to change it. */
export function useStays() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays.toasts" });
  const artists = useCollection(artistList);
  const crew = useCollection(crewList);

  /** `version` is that of the person as the user saw them, where that may have been a while ago. */
  async function place({ kind, person }: Stay, stay: StayDates, version = person.version): Promise<void> {
    await (kind === "artist"
      ? artists.change(
          { ...person, version },
          { ...stay, ...(stay.accommodationId && { selfArrangedAccommodation: false }) },
        )
      : crew.change({ ...person, version }, stay));
    notifySuccess(t(`${kind}${stay.accommodationId ? "Assigned" : "Removed"}`));
  }

  return {
    stays: staysOf(artists.rows, crew.rows),
    /** The list of people that hasn't been read yet. Until then, nobody can say who stays where. */
    unread: [artists, crew].find(({ data }) => !data),
    place,
  };
}

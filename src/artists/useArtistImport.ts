import { useTranslation } from "react-i18next";
import { notifyError } from "@/kernel/store/notices";
import { settleAll } from "@/workspace/list-import";
import { useCollection } from "@/workspace/useCollection";
import { isWorkspaceLive } from "@/workspace/workspace-mode";
import { artists, type ArtistBooking } from "./artists";

type ArtistEntry = Partial<Omit<ArtistBooking, "id" | "version">> & Pick<ArtistBooking, "name">;

/** What the demonstration shows of somebody of whom only the name is known. */
const TO_BE_CONFIRMED = {
  performanceType: "TBC",
  date: "TBC",
  venue: "TBC",
  capacity: "TBC",
  setTime: "TBC",
  setDuration: "TBC",
  depositDueDate: "TBC",
  balanceDueDate: "TBC",
};

/** Adds several artists that somebody typed in. Those that the server takes stay, and the others are named. */
export function useArtistImport() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artistImport" });
  const { add } = useCollection(artists);

  async function importManualArtists(entries: ArtistEntry[]): Promise<void> {
    const refusals = await settleAll(entries, (entry) => add({ ...(!isWorkspaceLive && TO_BE_CONFIRMED), ...entry }));
    const [count, failed] = [entries.length, refusals.size];
    if (!failed) return;
    const names = [...refusals.keys()].map(({ name }) => name).join(", ");
    const words =
      failed === count ? t("allFailed", { count }) : t("someFailed", { created: count - failed, count, failed });
    notifyError(`${words} ${names}`);
  }
  return { importManualArtists };
}

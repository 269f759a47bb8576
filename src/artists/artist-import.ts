import { getI18n } from "react-i18next";
import { notifyError } from "@/kernel/store/notices";
import { writesOf } from "@/workspace/collection-writes";
import { settleAll } from "@/workspace/list-import";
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
export async function importManualArtists(eventId: string, entries: ArtistEntry[]): Promise<void> {
  const { add } = writesOf(artists, eventId);
  const refusals = await settleAll(entries, (entry) => add({ ...(!isWorkspaceLive && TO_BE_CONFIRMED), ...entry }));
  const [count, failed] = [entries.length, refusals.size];
  if (!failed) return;
  const { t } = getI18n();
  const words =
    failed === count
      ? t("eventManagement:artistImport.allFailed", { count })
      : t("eventManagement:artistImport.someFailed", { created: count - failed, count, failed });
  notifyError(`${words} ${[...refusals.keys()].map(({ name }) => name).join(", ")}`);
}

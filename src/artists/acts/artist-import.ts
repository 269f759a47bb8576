import { getI18n } from "react-i18next";
import { notifyError } from "@/kernel/store/notices";
import { comma } from "@/kit/values/sentences";
import { writesOf } from "@/workspace/collection-writes";
import { settleAll } from "@/workspace/list-import";
import { isWorkspaceLive } from "@/workspace/workspace-mode";
import { artists, type ArtistBooking } from "../artists";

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

/** Adds several artists that somebody typed in. Those that the server takes stay; the others are named, and given back. */
export async function importManualArtists<Entry extends ArtistEntry>(
  eventId: string,
  entries: Entry[],
): Promise<Entry[]> {
  const { add } = writesOf(artists, eventId);
  const refusals = await settleAll(entries, (entry) => add({ ...(!isWorkspaceLive && TO_BE_CONFIRMED), ...entry }));
  const [count, failed] = [entries.length, refusals.size];
  const refused = [...refusals.keys()];
  if (!failed) return refused;
  const { t } = getI18n();
  const words =
    failed === count
      ? t("eventManagement:artistImport.allFailed", { count })
      : t("eventManagement:artistImport.someFailed", { created: count - failed, count, failed });
  notifyError(`${words} ${refused.map(({ name }) => name).join(comma())}`);
  return refused;
}

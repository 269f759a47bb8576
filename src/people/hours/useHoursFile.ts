/*
 * Has the server make a file of the hours, follows it until it is ready and saves it on request.
 * Making and downloading are separate writes: the first returns a record to follow, the second
 * fetches the content.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { saveCsvFile } from "@/kernel/downloads/save-file";
import { useWrite } from "@/kernel/form/useWrite";
import { useHoursLabels } from "../useHoursLabels";
import { HoursFile, hoursFileQuery, hoursPath, latestFileQuery, type HoursFilters } from "./hours";
import { useBackgroundWork } from "./useBackgroundWork";

const FileContent = record({ fileName: text, csv: text });

/** The hours as a file, which the server prepares and keeps for some days. */
export function useHoursFile(eventId: string, isEnabled: boolean) {
  const { t, errorText } = useHoursLabels();
  const path = `${hoursPath(eventId)}/files`;
  // The scope is the event alone, unlike that of an approval run, so a change of filters doesn't
  // lose sight of a file.
  const { follow, ...file } = useBackgroundWork({
    scope: eventId,
    isEnabled,
    found: latestFileQuery(eventId),
    read: (id) => hoursFileQuery(eventId, id),
    isBusy: ({ status }) => status === "making",
  });

  const start = useWrite({
    write: async (asked: HoursFilters & { view: string }, attempt) =>
      readAnswer(HoursFile, await apiClient.post(path, asked, { ...attempt, keyInBody: true })),
    onSuccess: (started) => follow(started),
    failure(failure) {
      // Without a usable answer it is unknown whether a file is being made, so the latest one is
      // looked up again.
      file.searchAgain();
      return errorText(failure);
    },
  });

  const download = useWrite({
    async write({ id, fileName }: HoursFile) {
      const content = readAnswer(FileContent, await apiClient.post(`${path}/${id}/download`));
      // Takes the first name that isn't empty: from the content, from the file's record, then a
      // fixed one.
      saveCsvFile(content.csv, content.fileName || fileName || "hours.csv");
    },
    success: (_, { rowCount }) => t("toasts.downloaded", { count: rowCount }),
    failure(failure, { id }) {
      // The file may have expired or been withdrawn since it was read, so its record is fetched
      // again.
      void refresh({ path: `${path}/${id}` });
      return errorText(failure);
    },
  });

  return { ...file, start, download };
}

/*
 * Lists the unassigned files of one booking import, each with a select of artists. Choosing an
 * artist assigns the file at once, without a button to confirm. All the selects share one list of
 * options, in which the artists from this import's resulting bookings come before the rest.
 * Nothing is shown when no file is left.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { NotedCell } from "@/kit/table/NotedCell";
import { useBookingImports, type BookingImport } from "./booking-imports";
import { useSubjectNames } from "./useSubjectNames";
import { useWorkspace } from "./useWorkspace";

/** The files of an import that Orin couldn't put with an artist, for somebody to say whose they are. */
export function UnassignedImportFiles({ of: bookingImport }: { of: BookingImport }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.unassignedFiles" });
  const format = useFormat();
  const { participant } = useWorkspace();
  // `pendingInput` holds the file being assigned, so only the select of that file is disabled
  // meanwhile. When an assignment fails, the empty second handler below keeps the promise from
  // ending as an unhandled rejection, and no success notice appears.
  const { assignUnassignedFile: assign } = useBookingImports();
  const artists = useSubjectNames(["artist"]).lookups.artists ?? [];
  const { id: importId, unassignedFiles: files, resultingBookings } = bookingImport;
  // This has to stay below the hooks, which must run in the same order on every render, even with
  // no files.
  if (!files.length) return null;

  // The first letter of the noun decides on the text with the right article: "artist" takes
  // `body_an`, and "speaker" takes `body_a`.
  const noun = format.inSentence(participant.singular);
  const isKnown = (artistId: string) => resultingBookings.some(({ id }) => id === artistId);
  // Makes one group of options under a header. It is called with true and with false, so each
  // artist falls into exactly one group. With one known artist out of three, the menu has a header
  // and one name, then a header and two names.
  const offer = (label: string, isInImport: boolean) => {
    const options = artists
      .filter(({ id }) => isKnown(id) === isInImport)
      .map(({ id, name }) => ({ value: id, label: name }));
    // An empty group gives no header either, so the menu has no heading with nothing beneath it.
    return options.length ? [{ value: `header ${label}`, label, isGroupHeader: true }, ...options] : [];
  };
  const options = [...offer(t("known"), true), ...offer(t("others"), false)];

  return (
    <Callout iconName="warning">
      <strong>{t("title", { count: files.length })}</strong>
      {t(/^[aeiou]/.test(noun) ? "body_an" : "body_a", { count: files.length, noun })}
      <ul className="tw:flex tw:w-full tw:flex-col tw:gap-2">
        {files.map(({ id: fileId, filename, inferredName }) => (
          <li key={fileId} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
            <NotedCell notes={inferredName !== filename && inferredName}>{filename}</NotedCell>
            <Select
              isSearchable
              size="sm"
              className="tw:w-full tw:sm:w-60"
              ariaLabel={t("choose", { file: filename })}
              placeholder={t("placeholder")}
              options={options}
              value={null}
              disabled={assign.pendingInput?.fileId === fileId}
              onChange={(artist) =>
                artist &&
                void assign({ importId, fileId, artistId: artist.value }).then(
                  () => notifySuccess(t("assigned", { file: filename, name: artist.label })),
                  () => {},
                )
              }
            />
          </li>
        ))}
      </ul>
    </Callout>
  );
}

/*
 * Shows the chosen files as rows of a form, each with a subject and a module guessed from its
 * name, and hands the corrected list to the caller. The guesses are made once as the form's
 * initial values, by matching groups of similar names against the event's artists. From there the
 * form holds the rows: the user can change either guess or leave a file out. Nothing is sent from
 * here; the caller does that in onAdd.
 */
import { Trash2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import type { EmModule } from "@/workspace/modules";
import type { Subject } from "@/workspace/subject";
import { SubjectPicker } from "@/workspace/SubjectPicker";
import { labelled } from "@/kit/values/labelled";
import { artistKey, clusterFilesByArtist } from "./artist-files";
import type { ArtistBooking } from "../artists";
import { expectedModule } from "./document-names";
import type { NewDocument } from "../useDocumentUploads";
import { useDocumentWords } from "./useDocumentWords";

interface ChosenFile {
  file: File;
  subject: Subject;
  /**
   * The empty string means that nothing is chosen. It becomes undefined on submit.
   */
  module: EmModule | "";
}

/** Each file with the artist and the part of the work that its name tells. */
function placeFiles(files: readonly File[], artists: readonly Pick<ArtistBooking, "id" | "name">[]): ChosenFile[] {
  // Both sides go through artistKey, so a booking and a file name can match though they are spelt
  // differently. If two bookings have the same key, the later one wins.
  const known = new Map(artists.map(({ id, name }) => [artistKey(name), id]));
  // Maps a file's place in the list to a booking id. A group whose artist isn't booked here maps
  // to undefined, and a file in no group has no entry; both end up with the event as their
  // subject.
  const artistOf = new Map(
    clusterFilesByArtist(files).clusters.flatMap(({ inferredName, fileIndexes }) =>
      fileIndexes.map((at) => [at, known.get(artistKey(inferredName))]),
    ),
  );
  // With "Selkie-rider.docx" and a booking named Selkie whose id is 7, the subject becomes artist
  // 7. The id is turned into a number because the subject holds it as one.
  return files.map((file, at) => {
    const artistId = artistOf.get(at);
    return {
      file,
      subject: artistId ? { type: "artist", artistId: Number(artistId) } : { type: "event" },
      module: expectedModule(file) ?? "",
    };
  });
}

interface AddDocumentsDialogProps {
  files: readonly File[];
  artists: readonly ArtistBooking[];
  /**
   * Gets only the files still in the list, with the subject and module as they were last set.
   */
  onAdd: (documents: NewDocument[]) => void;
  onClose: () => void;
}

/** Asks where chosen files belong before they are sent. */
export function AddDocumentsDialog({ files, artists, onAdd, onClose }: AddDocumentsDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  const { moduleOptions } = useDocumentWords();
  const format = useFormat();
  // The fields are addressed by their place in the list, but each row's key comes from the file's
  // name, size and time of change. When the first of three files is left out, the other two keep
  // their elements on the page while their fields move up to places 0 and 1. An index as the key
  // would tie a row's local state to the wrong file. Removing the last row disables the submit
  // button, so onAdd isn't called with an empty list from there.
  return (
    <FormDialog<{ files: ChosenFile[] }>
      size="lg"
      title={t("addTitle")}
      draftName={false}
      initialValues={{ files: placeFiles(files, artists) }}
      submitLabel={(chosen) => t("addCount", { count: chosen.files.length })}
      isSubmitDisabled={(chosen) => !chosen.files.length}
      onSubmit={(chosen) =>
        onAdd(chosen.files.map(({ module, ...file }) => ({ ...file, module: module || undefined })))
      }
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("addIntro")}</p>
      <Field<ChosenFile[]> name="files">
        {({ value: rows = [], set }) => (
          <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
            {rows.map(({ file }, at) => (
              <li
                key={`${file.name} ${file.size} ${file.lastModified}`}
                className="tw:grid tw:grid-cols-[1fr_auto] tw:items-center tw:gap-2 tw:py-3 tw:sm:grid-cols-[2fr_2fr_1.5fr_auto]"
              >
                <div className="tw:min-w-0">
                  <div className="tw:truncate tw:font-medium" title={file.name}>
                    {file.name}
                  </div>
                  <div className="tw:text-sm tw:text-ink-soft">{format.bytes(file.size)}</div>
                </div>
                <Button
                  variant="transparent"
                  size="icon"
                  className="tw:sm:order-last"
                  aria-label={t("leaveOut", { name: file.name })}
                  startIcon={<Trash2 size={16} />}
                  onClick={() => set(rows.toSpliced(at, 1))}
                />
                <Field<Subject> name={`files.${at}.subject`} className="tw:max-sm:col-span-2">
                  {({ id, value, set: choose, leave }) => (
                    <SubjectPicker
                      id={id}
                      ariaLabel={labelled(t("subject"), file.name)}
                      value={value ?? { type: "event" }}
                      onChange={choose}
                      onBlur={leave}
                    />
                  )}
                </Field>
                <SelectField
                  name={`files.${at}.module`}
                  className="tw:max-sm:col-span-2"
                  ariaLabel={labelled(t("module"), file.name)}
                  placeholder={t("module")}
                  // Without a choice, Orin files what she reads.
                  isClearable
                  options={moduleOptions.filter(({ value }) => value)}
                />
              </li>
            ))}
          </ul>
        )}
      </Field>
    </FormDialog>
  );
}

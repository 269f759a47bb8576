/*
 * Lists somebody's documents with their status and offers a form to add one. A document with a
 * requirementId is one that is asked for; the others are extra. The form starts on the requirement
 * that most likely needs a file, and asks for a title only when no requirement is chosen. When
 * embedded, the card keeps to the documents asked for and disappears if there are none.
 */
import { ChosenFileField } from "@/artists/ChosenFileField";
import { useStaffDocumentsLabels } from "@/artists/useStaffDocumentsLabels";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import type { MyDocument } from "@/people/my-shifts-api";
import { usePeopleLabels } from "@/people/usePeopleLabels";
import { useMyInductionActions } from "./useMyInductionActions";

/**
 * The statuses in which a requirement still waits for a file.
 */
const WANTED = new Set(["missing", "expired", "rejected"]);
/**
 * The file is null until one is chosen, and the cast lets the form's values hold a File later on.
 */
const NEW_DOCUMENT = { title: "", expiresOn: "", file: null as File | null };

interface MyDocumentsProps {
  token: string;
  documents: MyDocument[];
  /** On a page that takes all other documents itself. */
  embedded?: boolean;
}

/** The certificates that somebody's shifts need, and what they have given. */
export function MyDocuments({ token, documents: all, embedded }: MyDocumentsProps) {
  const { t, dateLabel } = useStaffDocumentsLabels();
  const { t: ofPeople } = usePeopleLabels();
  const { addDocument } = useMyInductionActions(token);
  const asked = all.filter(({ requirementId }) => requirementId);
  const documents = embedded ? asked : all;
  // The first requirement that waits for a file is chosen beforehand: if the first isn't waiting
  // and the second is "rejected", it is the second. If none waits, the embedded form takes the
  // first requirement, as it offers no other choice, while the full page starts on "other
  // document".
  const next = asked.find(({ status }) => WANTED.has(status)) ?? (embedded ? asked[0] : undefined);
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // every render.
  if (embedded && !asked.length) return null;
  // A row without a title is named by its file, which then isn't repeated in the notes. The status
  // text tries this page's own wording first and falls back to the shared one. In the form, an
  // empty requirementId stands for another document and brings up the title field; that is also
  // the case when nothing is asked for, where the choice itself is left out.
  return (
    <Card
      title={ofPeople("mine.documents")}
      subtitle={t("mine.documentsHint")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <RecordList>
        {documents.map(({ title, filename, status, expiresOn, rejectedReason }, place) => (
          // oxlint-disable-next-line react/no-array-index-key -- two can be the same
          <RecordRow
            key={place}
            title={title || filename}
            notes={[
              title && filename,
              expiresOn && t("documents.expiresOn", { day: dateLabel(expiresOn) }),
              rejectedReason,
            ]}
          >
            <StatusBadge
              status={status}
              text={ofPeople([`mine.documentStatuses.${status}`, `eventStaffDocuments:needs.${status}`])}
            />
          </RecordRow>
        ))}
      </RecordList>
      <Form
        draftName="document"
        clearsOnSubmit
        initialValues={{ ...NEW_DOCUMENT, requirementId: next?.requirementId ?? "" }}
        onSubmit={({ file, ...document }) => addDocument({ ...document, file: file! })}
      >
        {({ values }) => (
          <>
            {asked.length > 0 && (
              <SelectField
                name="requirementId"
                label={t("mine.whichDocument")}
                options={[
                  ...asked.map(({ requirementId, title }) => ({ value: requirementId!, label: title })),
                  ...(embedded ? [] : [{ value: "", label: t("mine.otherDocument") }]),
                ]}
              />
            )}
            {!values.requirementId && (
              <TextField name="title" label={t("mine.documentTitle")} required maxLength={200} />
            )}
            <ChosenFileField name="file" label={t("mine.file")} required={t("mine.fileRequired")} />
            <DateField name="expiresOn" label={t("documents.expires")} hint={t("documents.expiresHint")} />
            <SubmitButton size="lg" variant="tertiary">
              {t("documents.add")}
            </SubmitButton>
          </>
        )}
      </Form>
    </Card>
  );
}

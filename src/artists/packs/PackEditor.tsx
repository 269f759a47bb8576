/*
 * Makes a new document pack or edits an existing one in a form dialog. The pack is narrowed to a
 * draft, the form edits that draft, the rules turn it into messages at the fields, and submitting
 * it creates or updates the pack. Parts live in the draft as one array, so adding, moving and
 * removing them each write a whole new array to the form. The chosen audience decides which kinds
 * of part are offered and how a new day sheet starts.
 */
import { useQuery } from "@tanstack/react-query";
import { parse } from "@/kernel/api/record";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { lifetimeThrough } from "@/workspace/link-lifetimes";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { useEventNow } from "../useEventNow";
import {
  isForAudience,
  MOST_LINK_DAYS,
  MOST_PARTS,
  PACK_AUDIENCES,
  PART_KINDS,
  validateDocumentPack,
} from "./pack-rules";
import { DocumentPack, packQuery, PackPart } from "./packs";
import { PackPartFields } from "./PackPartFields";
import { useDocumentPackMutations, type PackDraft } from "./useDocumentPackMutations";

interface PackEditorProps {
  /** None to make one. */
  pack?: DocumentPack;
  /**
   * Called with the created pack only. Saving an existing pack doesn't call it.
   */
  onMade: (pack: DocumentPack) => void;
  onClose: () => void;
}

/**
 * Builds a part from its kind alone, leaving the other fields to parse. Only a day sheet needs a
 * further choice: it starts as "theirs" if the rules allow that for the audience, and otherwise as
 * "department", which still needs a scopeId from the user. The choice is made once, so a later
 * change of audience doesn't revisit it.
 */
const newPart = (kind: string, audience: string): PackPart => {
  const part = parse(PackPart, { kind });
  if (kind !== "day_sheet") return part;
  // The candidate has to exist before it can be judged, because isForAudience looks at the part
  // and its scope together.
  const theirs = { ...part, sheetScope: "theirs" };
  return isForAudience(theirs, audience) ? theirs : { ...part, sheetScope: "department" };
};

/** Ready-made packs, by the name of their text. */
const STARTERS = {
  performerWelcome: { audience: "performers", kinds: ["note", "day_sheet", "contract", "rider"] },
  traderPack: { audience: "traders", kinds: ["note", "file", "contract"] },
  crewPack: { audience: "crew", kinds: ["note", "file", "day_sheet"] },
  supplierPack: { audience: "suppliers", kinds: ["note", "file", "contract"] },
};

/**
 * Keeps just the fields that the form edits, plus the version, which travels with the draft to the
 * update. Both the initial values and a restored copy pass through here, so they have the same
 * shape. A new editable field must be added here or it never reaches the form.
 */
const draftOf = ({ name, audience, linkDays, intro, items, version }: DocumentPack): PackDraft => ({
  name,
  audience,
  linkDays,
  intro,
  items,
  version,
});

export function PackEditor({ pack: opened, onMade, onClose }: PackEditorProps) {
  const { t, audienceLabel } = useDocumentPackLabels();
  const { eventId } = useWorkspace();
  const { create, update } = useDocumentPackMutations(eventId);
  // The pack that was passed in stands in until the query has data, so the form can open at once.
  // When making a pack the query is disabled, pack stays undefined, and that is how the rest of
  // the component tells the two modes apart.
  const { data: pack = opened } = useQuery({ ...packQuery(eventId, opened?.id ?? ""), enabled: !!opened });
  // The default keeps the slice below working for an event without an end date.
  const { endDate = "" } = usePlannedEvent();
  // The date part of the event's own current time: "2030-05-04T18:30" would give "2030-05-04".
  const today = useEventNow().slice(0, 10);
  // The lifetime comes after the spread so that it replaces the parsed linkDays. The id "new" is
  // only there for parse; draftOf drops it before the form sees it.
  const newPack = () => ({
    ...parse(DocumentPack, { id: "new" }),
    linkDays: lifetimeThrough(endDate.slice(0, 10), today, 30),
  });

  /** Each message stands at the field that it is about. */
  function messagesFor(draft: PackDraft) {
    // form is a list of codes about the whole pack. parts lines up with the pack's items by index
    // and has an empty place for a part with no problem.
    const { form, parts } = validateDocumentPack(draft);
    // Every code in form needs an entry here, since the entry becomes the key under which the
    // message is filed.
    const fields: Record<string, string> = { nameRequired: "name", linkDaysInvalid: "linkDays", tooManyItems: "items" };
    // The suffix is added to the part's place: "fileRequired" for the second part lands at
    // "items.1.documentId". A code without an entry lands at "items.1", the name of the field that
    // wraps the whole part.
    const partFields: Record<string, string> = {
      fileRequired: ".documentId",
      noteRequired: ".body",
      scopeRequired: ".scopeId",
    };
    // Only these two messages mention a limit. For another code the lookup gives undefined, and
    // its text has to do without max.
    const max = { linkDaysInvalid: MOST_LINK_DAYS, tooManyItems: MOST_PARTS };
    return Object.fromEntries([
      ...form.map((code) => [fields[code], t(`editor.errors.${code}`, { max: max[code as keyof typeof max] })]),
      ...parts.flatMap((code, index) =>
        code ? [[`items.${index}${partFields[code] ?? ""}`, t(`editor.errors.${code}`)]] : [],
      ),
    ]) as Record<string, string>;
  }

  // The starters show only for a new pack that has no parts yet, so choosing one can't overwrite
  // parts. A name already typed is kept, while the audience is replaced together with the parts
  // made for it. Only an existing pack has a place for its draft, named by its id.
  return (
    <FormDialog<PackDraft>
      size="lg"
      title={t(pack ? "editor.editTitle" : "editor.newTitle")}
      submitLabel={pack ? undefined : t("editor.make")}
      draftPlace={pack && `pack/${pack.id}`}
      initialValues={draftOf(pack ?? newPack())}
      valuesOf={(copy) => draftOf(parse(DocumentPack, copy))}
      validate={messagesFor}
      onSubmit={async (draft) => {
        // Both calls are awaited so that a failure rejects the submit and reaches the dialog, and
        // so that onMade runs only after the pack has been created.
        if (pack) await update({ packId: pack.id, draft });
        else onMade(await create(draft));
      }}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          {!pack && !values.items.length && (
            <div>
              <p className="tw:font-medium">{t("editor.starters")}</p>
              <p className="tw:text-sm tw:text-ink-soft">{t("editor.startersHelp")}</p>
              <div className="tw:mt-2 tw:flex tw:flex-wrap tw:gap-2">
                {Object.entries(STARTERS).map(([name, { audience, kinds }]) => (
                  <Button
                    key={name}
                    size="sm"
                    variant="tertiary"
                    onClick={() =>
                      patch({
                        audience,
                        name: values.name.trim() || t(`starters.${name}`),
                        items: kinds.map((kind) => newPart(kind, audience)),
                      })
                    }
                  >
                    {t(`starters.${name}`)}
                  </Button>
                ))}
              </div>
            </div>
          )}
          <TextField name="name" label={t("editor.name")} placeholder={t("editor.namePlaceholder")} isFirst />
          <FieldRow>
            <SelectField
              name="audience"
              label={t("editor.audience")}
              options={PACK_AUDIENCES.map((value) => ({ value, label: audienceLabel(value) }))}
            />
            <NumberField name="linkDays" label={t("editor.linkDays")} />
          </FieldRow>
          <TextAreaField name="intro" label={t("editor.intro")} placeholder={t("editor.introPlaceholder")} />
          <PackPartsField audience={values.audience} />
        </>
      )}
    </FormDialog>
  );
}

/** The pack's parts in their order, with the buttons that add one. */
function PackPartsField({ audience }: { audience: string }) {
  const { t, kindLabel } = useDocumentPackLabels();
  // The audience filters the buttons that add a part, not the parts already listed, so changing
  // the audience removes nothing. At MOST_PARTS the buttons give way to a text. The fieldset's key
  // joins index and kind: when parts of different kinds swap places, their fields are mounted
  // afresh instead of taking over each other's local state.
  return (
    <Field<PackPart[]> name="items" label={t("editor.parts")}>
      {({ value: parts, set }) => {
        // Takes the part out, then puts it in at its new index. With [A, B, C], move(2, 1) gives
        // [A, B] and then [A, C, B]. The part is read from the untouched array, as toSpliced
        // copies, and the disabled buttons at both ends keep the target within the list.
        const move = (from: number, to: number) => set(parts.toSpliced(from, 1).toSpliced(to, 0, parts[from]!));
        return (
          <div className="tw:flex tw:flex-col tw:gap-3">
            {!parts.length && <p className="tw:text-ink-soft">{t("editor.noParts")}</p>}
            {parts.map((part, index) => (
              <fieldset
                key={`${index}-${part.kind}`}
                className="tw:min-w-0 tw:rounded-card tw:border tw:border-line tw:p-4"
              >
                <legend className="tw:sr-only">
                  {t("editor.partNumber", { number: index + 1, kind: kindLabel(part.kind) })}
                </legend>
                <div className="tw:mb-3 tw:flex tw:flex-wrap tw:items-center tw:gap-1">
                  <span aria-hidden className="tw:mr-auto tw:font-medium">
                    {t("editor.partNumber", { number: index + 1, kind: kindLabel(part.kind) })}
                  </span>
                  <Button
                    size="xs"
                    variant="tertiary"
                    aria-label={t("editor.moveUp")}
                    disabled={!index}
                    onClick={() => move(index, index - 1)}
                  >
                    {t("editor.up")}
                  </Button>
                  <Button
                    size="xs"
                    variant="tertiary"
                    aria-label={t("editor.moveDown")}
                    disabled={index === parts.length - 1}
                    onClick={() => move(index, index + 1)}
                  >
                    {t("editor.down")}
                  </Button>
                  <Button
                    size="xs"
                    variant="tertiary"
                    aria-label={t("editor.removePart")}
                    onClick={() => set(parts.toSpliced(index, 1))}
                  >
                    {t("editor.remove")}
                  </Button>
                </div>
                <Field name={`items.${index}`}>
                  {() => <PackPartFields part={part} at={`items.${index}`} audience={audience} />}
                </Field>
              </fieldset>
            ))}
            {parts.length < MOST_PARTS ? (
              <div className="tw:flex tw:flex-wrap tw:gap-2">
                {PART_KINDS.filter((kind) => isForAudience({ kind }, audience)).map((kind) => (
                  <Button
                    key={kind}
                    size="sm"
                    variant="tertiary"
                    startIcon={<Icon name="plus" size={14} />}
                    onClick={() => set([...parts, newPart(kind, audience)])}
                  >
                    {t(`editor.add.${kind}`)}
                  </Button>
                ))}
              </div>
            ) : (
              <p className="tw:text-ink-soft">{t("editor.full", { max: MOST_PARTS })}</p>
            )}
          </div>
        );
      }}
    </Field>
  );
}

/*
 * Collects a proposed talk and its speaker in one form and adds it to the applications as
 * submitted. The form holds plain typed text; addresses, links and co-speakers get their final
 * shape only on submitting. In a live workspace an import box stands on top, which writes what it
 * finds into the same form values, so everything can still be corrected by hand. The box guards
 * itself against late answers with a counter, and the photo preview follows the typed address.
 */
import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Textarea } from "@/kit/inputs/Textarea";
import { Callout } from "@/kit/status/Callout";
import { isValidEmail } from "@/kit/values/email-address";
import { completeAddress, readWebAddress } from "@/kit/values/web-address";
import { useCollection } from "@/workspace/useCollection";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { useWorkspace } from "@/workspace/useWorkspace";
import { applications } from "./applications";
import { importSpeaker, speakerValues, type ImportedSpeaker } from "./speaker-import";

/**
 * The type of the form's values is derived from this object, so the casts matter. Without them the
 * duration could not be null when its field is emptied, tags would be an array that takes no
 * strings, and only the three links named here could be set.
 */
const FRESH = {
  title: "",
  abstract: "",
  kind: "talk",
  level: "everyone",
  requestedDurationMinutes: 30 as number | null,
  track: "",
  tags: [] as string[],
  speakerName: "",
  speakerEmail: "",
  speakerBio: "",
  speakerHeadline: "",
  speakerCompany: "",
  speakerPhotoUrl: "",
  speakerLinks: { website: "", linkedin: "", twitter: "" } as Record<string, string>,
  /** Between commas. */
  coSpeakers: "",
};
type Values = typeof FRESH;

/**
 * Each name serves both as the last part of the field's path, as in speakerLinks.website, and as
 * the key of its label.
 */
const LINKS = ["website", "linkedin", "twitter"] as const;
/**
 * Trims first and filters afterwards, so a text of nothing but spaces is dropped too: "A, , B"
 * split at the commas gives "A" and "B".
 */
const filled = (texts: string[]) => texts.map((text) => text.trim()).filter(Boolean);

/** Adds a talk that somebody has proposed in another way than through a form. */
export function ProposalFormModal({ onClose }: { onClose: () => void }) {
  const { t } = useSectionLabels("eventApplications");
  const { t: speakerT } = useTranslation("eventManagement", { keyPrefix: "cfp.speaker" });
  // The import is offered only where the workspace is live; the rest of the form works the same
  // without it.
  const { eventId, isLive } = useWorkspace();
  const { add } = useCollection(applications);
  // The group and the value together make the key of the label, so each new value needs a text
  // such as kind.talk.
  const optionsOf = (group: string, values: string[]) =>
    values.map((value) => ({ value, label: t(`${group}.${value}`) }));
  // Gives false when there is nothing to complain about, and the message otherwise. A blank
  // address passes, which keeps the photo and the links optional.
  const addressWrong = (typed: string) => !!typed.trim() && !readWebAddress(typed) && t("errors.invalid_address");
  return (
    <FormDialog<Values>
      title={t("addTalk.title")}
      submitLabel={t("addTalk.submit")}
      initialValues={FRESH}
      onSubmit={async ({ coSpeakers, speakerLinks, speakerPhotoUrl, ...values }) => {
        // Blank links are left out rather than sent as empty texts. When only the website is
        // filled in, the record sent has that one key.
        const links = Object.entries(speakerLinks).filter(([, link]) => link.trim());
        // The three fields that need another shape are taken out of the values above and put back
        // here converted. The error of a failed add is not caught, so it goes on to the form
        // dialog.
        await add({
          ...values,
          status: "submitted",
          coSpeakers: filled(coSpeakers.split(",")),
          speakerPhotoUrl: completeAddress(speakerPhotoUrl),
          speakerLinks: Object.fromEntries(links.map(([name, link]) => [name, completeAddress(link)])),
        });
        // Comes after the await, so success is reported only once the talk has been added.
        notifySuccess(t("addTalk.done"));
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          {isLive && <SpeakerImport onImport={(source) => importSpeaker(eventId, source)} />}
          <TextField name="title" label={t("addTalk.fields.title")} maxLength={200} required isFirst />
          <TextAreaField name="abstract" label={t("addTalk.fields.abstract")} rows={4} maxLength={5000} />
          <FieldRow>
            <SelectField
              name="kind"
              label={t("addTalk.fields.kind")}
              options={optionsOf("kind", ["talk", "workshop", "panel", "lightning_talk"])}
            />
            <SelectField
              name="level"
              label={t("addTalk.fields.level")}
              options={optionsOf("level", ["everyone", "beginner", "intermediate", "advanced"])}
            />
          </FieldRow>
          <FieldRow>
            <NumberField name="requestedDurationMinutes" label={t("addTalk.fields.length")} min={5} max={480} />
            <TextField name="track" label={t("addTalk.fields.track")} maxLength={120} />
          </FieldRow>
          <TagsField name="tags" label={t("addTalk.fields.tags")} />
          <FieldRow>
            <TextField
              name="speakerName"
              label={speakerT("name")}
              placeholder={speakerT("namePlaceholder")}
              maxLength={255}
              required
            />
            <TextField
              name="speakerEmail"
              type="email"
              label={speakerT("email")}
              placeholder={speakerT("emailPlaceholder")}
              check={(typed) => !!typed.trim() && !isValidEmail(typed.trim()) && t("setup.invalidEmail")}
            />
          </FieldRow>
          <TextAreaField name="speakerBio" label={speakerT("bio")} placeholder={speakerT("bioPlaceholder")} />
          <FieldRow>
            <TextField
              name="speakerHeadline"
              label={speakerT("headline")}
              placeholder={speakerT("headlinePlaceholder")}
            />
            <TextField name="speakerCompany" label={speakerT("company")} placeholder={speakerT("companyPlaceholder")} />
          </FieldRow>
          <TextField name="coSpeakers" label={speakerT("coSpeakers")} hint={speakerT("coSpeakersHint")} />
          <TextField name="speakerPhotoUrl" label={speakerT("photoUrl")} check={addressWrong} />
          <PhotoPreview address={values.speakerPhotoUrl} />
          {LINKS.map((name) => (
            <TextField key={name} name={`speakerLinks.${name}`} label={speakerT(name)} check={addressWrong} />
          ))}
        </>
      )}
    </FormDialog>
  );
}

/**
 * Shows the picture as soon as the typed address can be read, and nothing before that.
 */
function PhotoPreview({ address }: { address: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "cfp.speaker" });
  // The image gets the address as readWebAddress returns it, not the typed text, so a half-typed
  // address does not set off a request. The request for the picture carries no referrer.
  const photo = address && readWebAddress(address);
  if (!photo) return null;
  return (
    <figure className="tw:flex tw:items-center tw:gap-3 tw:text-sm tw:text-ink-soft">
      <img
        src={photo}
        alt={t("photoAlt")}
        referrerPolicy="no-referrer"
        className="tw:size-16 tw:rounded-card tw:object-cover"
      />
      <figcaption>{t("photoPreview")}</figcaption>
    </figure>
  );
}

interface SpeakerImportProps {
  /** Answers with what was found, with words that say why nothing was, or with nothing. */
  onImport: (source: string) => Promise<ImportedSpeaker | string | undefined>;
}

/** Fills the speaker's fields in from a page or a text about them. It never stands in the way of typing. */
function SpeakerImport({ onImport }: SpeakerImportProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "cfp.import" });
  // Reaches the values of the surrounding form, so this box has to be rendered inside the
  // FormDialog.
  const { patch, set } = useForm<Values>();
  const [source, setSource] = useState("");
  const [isReading, setReading] = useState(false);
  // "open" shows the box, "filled" only the message of success, and "dismissed" nothing. Neither
  // of the last two leads back to "open".
  const [state, setState] = useState<"open" | "filled" | "dismissed">("open");
  const [warning, setWarning] = useState<string>();
  // An answer counts only for the import that was started last, and not once it was dismissed.
  const run = useRef(0);

  // Reads the source and fills the form, or leaves a warning and the box open for another try.
  async function read() {
    // Each run remembers its own number. If run 1 is still waiting when run 2 starts, the counter
    // stands at 2, and the answer to run 1 is dropped below.
    const own = ++run.current;
    setWarning(undefined);
    // Blank input gets its own warning, and onImport is not called.
    if (!source.trim()) return setWarning(t("emptyInput"));
    setReading(true);
    // A failed import is turned into undefined, which ends in the same general warning as an
    // answer with nothing in it.
    const found = await onImport(source.trim()).catch(() => undefined);
    // Must come before any change of state, or an outdated answer could overwrite what was typed
    // since, or bring a dismissed box back.
    if (own !== run.current) return;
    setReading(false);
    // Only an object is a speaker. A string is already worded for the user and shown as it is;
    // undefined or an empty string gives the general warning.
    if (typeof found !== "object") return setWarning(found || t("softFail"));
    patch(speakerValues(found));
    // Links are set one by one under their own path, so this loop does not touch a link that the
    // import did not find.
    for (const [name, link] of Object.entries(found.links)) set(`speakerLinks.${name}`, link);
    setState("filled");
  }

  function dismiss() {
    // Raising the number makes the answer of a running import outdated, so it can no longer fill
    // in the form.
    run.current += 1;
    setState("dismissed");
  }

  if (state === "dismissed") return null;
  // The message sits in an output element, which is announced as a status without taking the
  // focus.
  if (state === "filled")
    return (
      <output>
        <Callout iconName="tick-circle">{t("filled")}</Callout>
      </output>
    );
  return (
    <section
      aria-label={t("title")}
      className="tw:flex tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-4"
    >
      <div>
        <h3 className="tw:text-base tw:font-semibold">{t("title")}</h3>
        <p className="tw:text-sm tw:text-ink-soft">{t("help")}</p>
      </div>
      <Textarea
        aria-label={t("title")}
        rows={3}
        placeholder={t("placeholder")}
        value={source}
        onChange={({ target }) => setSource(target.value)}
      />
      {warning && (
        <Callout iconName="warning" role="alert">
          {warning}
        </Callout>
      )}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button size="sm" variant="tertiary" isLoading={isReading} onClick={() => void read()}>
          {t(isReading ? "importing" : "button")}
        </Button>
        <Button size="sm" variant="ghost" onClick={dismiss}>
          {t("dismiss")}
        </Button>
      </div>
    </section>
  );
}

/*
 * Lets a campaign form pick one of the brand's ads, or create one in a dialog where an assistant
 * can draft the copy. Two forms are involved: the outer one holds `creativeId`, and the dialog has
 * its own draft, which `CopyWriter` shares. A draft becomes an ad through a post, and the new id
 * is then handed back and selected in the outer form. The assistant works as a job: a post starts
 * it, polling follows it, and its result reaches the draft only when the user takes it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { recordQuery } from "@/kernel/cache/queries";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { RadioField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { AdCreative, AdCreativeCopyJob, isSelectableCreative } from "./ads-records";
import { adsPath, useAdCreatives } from "./ads-service";

/**
 * The keys are the `name`s of the dialog's fields, so the two must change together. `brief` is
 * only for the assistant and isn't sent with the ad.
 */
const EMPTY_DRAFT = { name: "", headline: "", body: "", cta: "", brief: "" };
type CreativeDraft = typeof EMPTY_DRAFT;

/**
 * What the new ad is for: the event and objective go to the assistant, the destination address
 * into the ad itself.
 */
interface Subject {
  eventId: string;
  objective: string;
  destinationUrl: string | null;
}

/** Chooses the form's `creativeId` among the brand's ads, or makes a new one. */
export function CreativeField({ required, ...subject }: Subject & { required?: boolean }) {
  const { t } = useTranslation("ads", { keyPrefix: "builder" });
  const creatives = useAdCreatives(useOpenBrand().id);
  // Called without arguments, it works on the surrounding form, where the radio field and
  // `onCreated` meet in `creativeId`.
  const form = useForm();
  const [isCreating, setCreating] = useState(false);
  // `isEmpty` is always false, so the choice shows even for a brand without ads. Unless a creative
  // is required, an extra option with the value "" stands for choosing one later.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3" data-walkthrough="ads-builder-creative-copy">
      <LoadState of={creatives} isEmpty={() => false}>
        {(all) => (
          <RadioField
            name="creativeId"
            label={t("creative")}
            required={required && t("pickCreative")}
            options={[
              ...all.filter(isSelectableCreative).map(({ id, name, headline, body }) => ({
                value: id,
                label: name,
                description: [headline, body].filter(Boolean).join(" · "),
              })),
              ...(required ? [] : [{ value: "", label: t("creativeLater"), description: t("creativeLaterHint") }]),
            ]}
          />
        )}
      </LoadState>
      <Button variant="tertiary" fitContent startIcon={<Icon name="plus" />} onClick={() => setCreating(true)}>
        {t("createCreative")}
      </Button>
      {isCreating && (
        <CreativeDialog
          {...subject}
          onCreated={(id) => form.set("creativeId", id)}
          onClose={() => setCreating(false)}
        />
      )}
    </div>
  );
}

function CreativeDialog({
  onCreated,
  onClose,
  ...subject
}: Subject & { onCreated: (id: string) => void; onClose: () => void }) {
  const { t } = useTranslation("ads", { keyPrefix: "builder" });
  // Also given to `refreshes`, so the brand's ads are read again once the new one exists.
  const path = adsPath(useOpenBrand().id, "creatives");
  const create = useWrite({
    async write({ name, headline, body, cta }: CreativeDraft, attempt) {
      // Text left blank is sent as null: "  " becomes null, while " Buy now " becomes "Buy now".
      const copy = { headline: headline.trim() || null, body: body.trim() || null, call_to_action: cta.trim() || null };
      // The address comes from the campaign and not from the draft, so the dialog has no field for
      // it.
      const attributes = { name: name.trim(), ...copy, destination_url: subject.destinationUrl };
      return readAnswer(AdCreative, await apiClient.post(path, { data: { attributes } }, attempt));
    },
    refreshes: { path },
    success: t("creativeCreated"),
    failure: t("creativeFailed"),
    // Selects the new ad in the outer form, so the user needn't look for it in the list.
    onSuccess: ({ id }) => onCreated(id),
  });
  const title = t("createCreative");
  return (
    <FormDialog title={title} submitLabel={title} initialValues={EMPTY_DRAFT} onSubmit={create} onClose={onClose}>
      <TextField name="name" label={t("creativeName")} hint={t("creativeNameHint")} required isFirst />
      <CopyWriter {...subject} />
      <TextField name="headline" label={t("headline")} />
      <TextAreaField name="body" label={t("body")} />
      <TextField name="cta" label={t("cta")} />
    </FormDialog>
  );
}

/** The assistant's suggestion replaces nothing until it is taken. */
function CopyWriter({ eventId, objective }: Subject) {
  const { t } = useTranslation("ads", { keyPrefix: "creativeCopy" });
  const path = adsPath(useOpenBrand().id, "creative-copy-jobs");
  // This is the dialog's form: `brief` is read from it for the job, and `name` to see whether the
  // user has already typed one.
  const { values } = useForm<CreativeDraft>();
  const { put, undo } = useReadyText<CreativeDraft>();
  // Empty means that there is no job, which keeps the polling below switched off.
  const [jobId, setJobId] = useState("");
  const start = useWrite({
    write: async (brief: string, attempt) =>
      readAnswer(
        AdCreativeCopyJob,
        await apiClient.post(path, { event_id: Number(eventId), objective, brief }, attempt),
      ),
    failure: t("failed"),
    // Storing the id starts the polling; a later job replaces the earlier one here, and with it
    // the suggestion that is shown.
    onSuccess: ({ id }) => setJobId(id),
  });
  // Asks again every 1000 ms for as long as the job is queued or running. The id is part of the
  // path, so each job is a record of its own.
  const job = usePolledQuery(
    { ...recordQuery({ path: `${path}/${jobId}`, of: AdCreativeCopyJob }), enabled: !!jobId },
    { isBusy: ({ status }) => status === "queued" || status === "running", every: 1000 },
  );
  const copy = job.data?.result;
  // A job that can't be read or takes too long counts as ended too, or the button would stay busy.
  // Ending without a result shows the error, even if the status is "completed".
  const hasEnded = job.isError || job.hasTimedOut || job.data?.status === "failed" || job.data?.status === "completed";

  function take({ headline, body, callToAction }: NonNullable<typeof copy>): void {
    // A name already typed is kept, and an empty one takes the headline: with "Last tickets" as
    // headline, "" becomes "Last tickets" but "Spring" stays. The other three fields are replaced.
    put({ name: values.name || headline, headline, body, cta: callToAction });
    // Dropping the job ends its polling and puts the suggestion away once it has been used.
    setJobId("");
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-3">
      <TextField name="brief" label={t("brief")} placeholder={t("briefExample")} maxLength={300} />
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button
          variant="tertiary"
          startIcon={<Icon name="sparkle" />}
          isLoading={start.isPending || (!!jobId && !hasEnded)}
          onClick={() => start.start(values.brief.trim())}
        >
          {t("write")}
        </Button>
        {undo}
      </div>
      {copy ? (
        <Callout iconName="info">
          <strong>{copy.headline}</strong>
          <p>{copy.body}</p>
          <Button variant="tertiary" size="xs" fitContent onClick={() => take(copy)}>
            {t("use")}
          </Button>
        </Callout>
      ) : (
        hasEnded && (
          <Callout role="alert" iconName="error-circle">
            {job.data?.error?.message || t("failed")}
          </Callout>
        )
      )}
    </div>
  );
}

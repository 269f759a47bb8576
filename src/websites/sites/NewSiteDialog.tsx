/*
 * Asks how a new website should start and collects what that start needs. All sources share one
 * form, whose values go to `onSubmit` as a `NewSite`. Each source brings its own field, shown as
 * part of its radio option, while the name and an optional template follow below. The fields are
 * components of their own that read the form's values through `useForm`, so they work only inside
 * the dialog's form.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { UploadField } from "@/kernel/form/upload-fields";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Field } from "@/kit/form/Field";
import { RadioField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { LoadState } from "@/kit/status/LoadState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { readWebAddress } from "@/kit/values/web-address";
import { useForm } from "@/kit/form/useForm";
import { websiteBuilderAiStartWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { templatesQuery, themesQuery } from "./site-starts";
import { TemplateChoice } from "./TemplateChoice";

/**
 * The order here is the order of the radio options. A new source also needs an entry in
 * `fieldsOf`, which the type enforces, and texts under `aiStart.sources`.
 */
const SOURCES = ["events", "url", "document", "description", "template"] as const;
export type StartSource = (typeof SOURCES)[number];

/**
 * Holds the fields of all sources at once, with "" or an empty list for what wasn't filled in.
 * Whoever receives it has to go by `source` to know which of them count. `template` has two roles:
 * the required choice when starting from a template, and an optional hint for the other sources.
 */
export interface NewSite {
  source: StartSource;
  eventIds: string[];
  url: string;
  flyerUrl: string;
  description: string;
  template: string;
  themeId: string;
  name: string;
}

const MOST_EVENTS = 10;
const LONGEST_DESCRIPTION = 2000;

/**
 * `source` is merely the option selected at first, and the user can switch to another within the
 * dialog.
 */
interface NewSiteDialogProps {
  brandId: string;
  source: StartSource;
  onSubmit: (site: NewSite) => Promise<unknown>;
  onClose: () => void;
}

/** Starts a website: Orin builds it from what she is given, or it begins as a template. */
export function NewSiteDialog({ brandId, source, onSubmit, onClose }: NewSiteDialogProps) {
  const { t } = useTranslation("websiteBuilder");
  // Serves the optional select at the bottom. `TemplateFields` asks with the same query, so both
  // read one cache entry.
  const templates = useQuery(templatesQuery(brandId));
  useWalkthrough(websiteBuilderAiStartWalkthrough);

  // The fields for each source, kept by its name so that the radio options can be built from
  // `SOURCES` in one pass. The check of the address returns `false` when it can be read, which
  // means no error.
  const fieldsOf: Record<StartSource, ReactNode> = {
    events: <EventsField brandId={brandId} />,
    url: (
      <TextField
        required
        name="url"
        inputMode="url"
        label={t("aiStart.url.label")}
        hint={t("aiStart.url.hint")}
        placeholder={t("aiStart.url.placeholder")}
        check={(address) => !readWebAddress(address) && t("common:invalidWebAddress")}
      />
    ),
    document: (
      <UploadField
        required
        name="flyerUrl"
        accept="image/jpeg,image/png,image/webp,image/gif,application/pdf"
        title={t("aiStart.flyer.label")}
        subLabel={t("aiStart.flyer.formats")}
      />
    ),
    description: <DescriptionField />,
    template: <TemplateFields brandId={brandId} />,
  };
  // The chosen source steers the rest of the form. "template" makes the name required and changes
  // the submit label. The other sources leave the name optional and add the select for a template,
  // though only once templates have loaded and there are some, so a failed load doesn't hold up
  // the dialog.
  return (
    <FormDialog<NewSite>
      size="lg"
      title={t("createModal.title")}
      initialValues={{
        source,
        eventIds: [],
        url: "",
        flyerUrl: "",
        description: "",
        template: "",
        themeId: "",
        name: "",
      }}
      submitLabel={({ source: chosen }) => (
        <span data-walkthrough="site-ai-start-submit">
          {t(chosen === "template" ? "createModal.create" : "aiStart.submit")}
        </span>
      )}
      onSubmit={onSubmit}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <RadioField
            name="source"
            label={t("aiStart.howToStart")}
            data-walkthrough="site-ai-start-sources"
            options={SOURCES.map((value) => ({
              value,
              label: (
                <span data-walkthrough={value === "template" ? "site-ai-start-template" : undefined}>
                  {t(`aiStart.sources.${value}.title`)}
                </span>
              ),
              description: t(`aiStart.sources.${value}.body`),
              component: fieldsOf[value],
            }))}
          />
          <TextField
            name="name"
            label={t("createModal.websiteName")}
            placeholder={t("createModal.websiteNamePlaceholder")}
            required={values.source === "template"}
            hint={values.source !== "template" && t("aiStart.nameOptional")}
          />
          {values.source !== "template" && !!templates.data?.length && (
            <SelectField
              isClearable
              name="template"
              label={t("aiStart.typeTitle")}
              hint={t("aiStart.typeHint")}
              options={templates.data.map(({ key, name }) => ({ value: key, label: name }))}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}

/**
 * Lets the user pick up to `MOST_EVENTS` events and explains in the picker why no more can be
 * added.
 */
function EventsField({ brandId }: { brandId: string }) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "aiStart.events" });
  const { eventIds } = useForm<NewSite>().values;
  // With ten events chosen, the filter lets through only those already picked, so no eleventh can
  // be added, and the text for no options says that this is enough. Below ten none of this is
  // passed on, and the picker keeps its own behaviour.
  const whileFull = {
    filter: ({ value }: { value: string }) => eventIds.includes(value),
    noOptionsMessage: t("enough", { count: MOST_EVENTS }),
  };
  return (
    <EventField
      isMulti
      name="eventIds"
      brandId={brandId}
      label={t("title")}
      hint={t("hint", { count: MOST_EVENTS })}
      {...(eventIds.length >= MOST_EVENTS && whileFull)}
    />
  );
}

/**
 * The hint counts down what is left: after 150 characters it says 1850. The same constant sets
 * `maxLength`, so the count and the limit can't drift apart.
 */
function DescriptionField() {
  const { t } = useTranslation("websiteBuilder");
  const { description } = useForm<NewSite>().values;
  return (
    <TextAreaField
      required
      name="description"
      rows={4}
      maxLength={LONGEST_DESCRIPTION}
      label={t("aiStart.description.label")}
      placeholder={t("aiStart.description.placeholder")}
      hint={t("aiStart.description.hint", { count: LONGEST_DESCRIPTION - description.length })}
    />
  );
}

/**
 * The template is required and the theme optional, and the two load separately. If the themes fail
 * to load or there are none, their select is left out and a template can still be chosen.
 */
function TemplateFields({ brandId }: { brandId: string }) {
  const { t } = useTranslation("websiteBuilder");
  // Comes from the select further down and is passed to `TemplateChoice` as the whole theme. While
  // it is "" or the themes are still loading, no theme is found and the templates are shown
  // without one.
  const { themeId } = useForm<NewSite>().values;
  const templates = useQuery(templatesQuery(brandId));
  const themes = useQuery(themesQuery(brandId));
  // Used twice, for the field and for the group of choices inside it, so that both carry the same
  // name.
  const label = t("createModal.businessType");
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <LoadState
        of={templates}
        loading={<LoadingPanel rows={1} label={t("createModal.loadingTemplates")} />}
        failedTitle={t("createModal.templatesError")}
        empty={<p>{t("createModal.noTemplates")}</p>}
      >
        {(all) => (
          <Field<string> required name="template" label={label}>
            {({ id, value, set }) => (
              <TemplateChoice
                id={id}
                label={label}
                templates={all}
                theme={themes.data?.find((theme) => theme.id === themeId)}
                value={value}
                onChange={set}
              />
            )}
          </Field>
        )}
      </LoadState>
      {themes.isLoading && <LoadingPanel rows={1} label={t("createModal.loadingThemes")} />}
      {!!themes.data?.length && (
        <SelectField
          isClearable
          name="themeId"
          label={t("createModal.theme")}
          options={themes.data.map(({ id, name }) => ({ value: id, label: name }))}
        />
      )}
    </div>
  );
}

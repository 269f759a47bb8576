/*
 * The form that adds or edits an external source of any of the three kinds. `sourceToForm` turns a
 * record into form values, the field components read and write them through the shared form, and
 * `sourceToPayload` turns them back for the request. A new source is posted whole, while an
 * existing one sends only what changed. The kind decides which fields appear, and opening the form
 * from a widget's editor replaces the full choice of scope with a narrower one.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Badge } from "@/kit/badges/Badge";
import { Field } from "@/kit/form/Field";
import { NumberField, RadioField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { conciergeWidgetsQuery } from "../../concierge-widgets";
import { isGoogleDoc, isUnpublishedGoogleFile, isUnsupportedGoogleFile } from "../addresses";
import { sourcesPath, sourcesQuery, useMayQuote, type ExternalSourceRecord, type SourceKind } from "./external-sources";
import { ExternalSourceEventsView } from "./ExternalSourceEventsView";
import { intervalLabel, INTERVALS, MOST_LISTING_PAGES, MOST_WEBSITE_PAGES } from "./source-form";
import { sourceToForm, sourceToPayload, validateExternalSource, type SourceValues } from "./source-form";
import { SourceSummary } from "./source-parts";

/**
 * Needs an entry for each source kind, as it is indexed with the kind without a fallback. The noun
 * is placed into the dialog's title.
 */
const WORDS = {
  events: { noun: "sourceNoun", address: "pageToWatch", hint: "refPageHintEvents", label: "labelPlaceholderEvents" },
  knowledge: {
    noun: "referencePage",
    address: "refPageLabel",
    hint: "refPageHintKnowledge",
    label: "labelPlaceholderReferencePage",
  },
  website: {
    noun: "websiteNoun",
    address: "websiteLabel",
    hint: "refPageHintWebsite",
    label: "labelPlaceholderWebsite",
  },
};

interface Props {
  brandId: string;
  kind: SourceKind;
  /** Without it the dialog adds one. */
  source?: ExternalSourceRecord;
  /** The widget from whose editor a source is added. */
  widgetId?: string;
  onClose: () => void;
}

export function SourceDialog({ brandId, kind, source, widgetId, onClose }: Props) {
  const { t } = useTranslation("concierge");
  const path = sourcesPath(brandId);
  const mayQuote = useMayQuote(brandId);
  // Takes the saved values along with the current ones, because an update is worked out as the
  // difference between the two.
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", SourceValues>, attempt) {
      if (!source) return apiClient.post(path, sourceToPayload(values), attempt);
      // Both sides go through `sourceToPayload` before they are compared, so the difference is
      // found between what would be sent and not between raw form values. Changing only the label
      // puts only the label into the request.
      const changes = changesOf(sourceToPayload(saved), sourceToPayload(values));
      // Without any difference no request is made.
      return Object.keys(changes).length ? apiClient.put(`${path}/${source.id}`, changes, attempt) : undefined;
    },
    refreshes: { path },
    success: source ? t("toastSourceUpdated") : t("toastSourceAdded"),
    failure: source ? t("toastSourceUpdateError") : t("toastSourceAddError"),
  });
  const title = t(source ? "editNoun" : "addNoun", { noun: t(WORDS[kind].noun) });
  // A new source has no record, so the form starts from its kind and, when opened from a widget's
  // editor, that widget's id.
  const initialValues = sourceToForm(source ?? { sourceKind: kind, widgetId });
  // The source's own interval may not be among the offered ones, and without its option the select
  // could not show it. The set removes the duplicate when it is. Sorting needs the comparison,
  // since the default order is by text: 60, 90 and 1440 would come out as 1440, 60, 90.
  const intervals = [...new Set([...INTERVALS.keys(), initialValues.refreshIntervalMinutes])].sort((a, b) => a - b);

  // Scope, widget and event are declared as one undivided group, because an id has a meaning only
  // together with the scope it belongs to. Only an existing source has an id to name its draft by,
  // so adding one passes no draft place. `now` reads the source from the current list and converts
  // it with the same `sourceToForm` as the initial values, which keeps the two comparable.
  return (
    <FormDialog
      title={title}
      submitLabel={source ? undefined : title}
      draftPlace={source && `concierge-source/${source.id}`}
      initialValues={initialValues}
      undivided={[["scope", "widgetId", "eventId"]]}
      now={asListed({ ...sourcesQuery(brandId), select: ({ sources }) => sources }, source, sourceToForm)}
      validate={(values) => validateExternalSource(values, t)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <AddressField mayQuote={mayQuote} />
      {kind === "events" && <ListingFields />}
      {kind === "website" && <CrawlFields />}
      <TextField name="label" label={t("labelOptional")} hint={t("labelHint")} placeholder={t(WORDS[kind].label)} />
      {widgetId ? <OwnScopeField /> : <ScopeFields brandId={brandId} />}
      <SelectField
        name="refreshIntervalMinutes"
        label={t("howOftenCheck")}
        hint={t("onlyRereadWhenChanged")}
        options={intervals.map((value) => ({ value, label: intervalLabel(value, t) }))}
      />
      {source && <SavedState brandId={brandId} source={source} />}
    </FormDialog>
  );
}

/**
 * Must stand inside the form, as it follows the address while it is being typed. `mayQuote`
 * matters for reference pages alone: without it the hint speaks of summaries only, with it a
 * warning about quoting the full text appears.
 */
function AddressField({ mayQuote }: { mayQuote: boolean }) {
  const { t } = useTranslation("concierge");
  const { url, sourceKind } = useForm<SourceValues>().values;
  const isReference = sourceKind === "knowledge";
  // The alert about Google files applies to every kind of source, while the advice on Google Docs
  // is kept for reference pages. An unsupported file gets different help if it is one that
  // `isUnpublishedGoogleFile` recognises.
  return (
    <>
      <TextField
        name="url"
        inputMode="url"
        label={t(WORDS[sourceKind].address)}
        hint={t(isReference && !mayQuote ? "refPageHintKnowledgeSummaryOnly" : WORDS[sourceKind].hint)}
        placeholder={t("websiteUrlPlaceholder")}
        required
        isFirst
      />
      {isUnsupportedGoogleFile(url) && (
        <Callout role="alert" iconName="warning">
          <strong>{t("googleFileUnsupported")}</strong>
          <p>{isUnpublishedGoogleFile(url) ? t("googleFileUnsupportedHelpPublish") : t("googleFileUnsupportedHelp")}</p>
        </Callout>
      )}
      {isReference && isGoogleDoc(url) && (
        <>
          <Callout iconName="info">
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
              <strong>{t("googleDocDetected")}</strong>
              <Badge variant="tertiary" text={t("googleDocBadge")} />
            </div>
            <p>{t("googleDocSharingHelp")}</p>
          </Callout>
          <Callout iconName="warning">{t("googleDocFollowsGuidance")}</Callout>
        </>
      )}
      {isReference && mayQuote && <Callout iconName="warning">{t("fullTextQuoteWarning")}</Callout>}
    </>
  );
}

/** The choices of one group of the catalogue: `{ value: key }`. */
function useChoices(group: string, keys: Record<string, string>) {
  const { t } = useTranslation("concierge");
  // Each key needs two catalogue entries: the group "scope" with the key "brand" reads
  // `externalSource.scope.brandLabel` and `externalSource.scope.brandHint`. The values come out as
  // strings, whatever was written in the object.
  return Object.entries(keys).map(([value, key]) => ({
    value,
    label: t(`externalSource.${group}.${key}Label`),
    description: t(`externalSource.${group}.${key}Hint`),
  }));
}

/**
 * The number of pages is asked for a listing only. Switching the type to a single event takes that
 * field off the screen.
 */
function ListingFields() {
  const { t } = useTranslation("concierge");
  const { sourceType } = useForm<SourceValues>().values;
  const types = useChoices("sourceType", { listing: "listing", event: "event" });
  return (
    <>
      <RadioField name="sourceType" label={t("whatKindOfPage")} options={types} />
      {sourceType === "listing" && (
        <NumberField
          name="maxPages"
          label={t("howManyPages")}
          hint={t("howManyPagesHint", { max: MOST_LISTING_PAGES })}
          min={1}
          max={MOST_LISTING_PAGES}
          required
        />
      )}
      <TextField
        name="platformName"
        label={t("platformNameOptional")}
        hint={t("platformNameHint")}
        placeholder={t("platformNamePlaceholder")}
      />
    </>
  );
}

function CrawlFields() {
  const { t } = useTranslation("concierge");
  // The numbers are the depths stored in the form, here as the strings "1", "2" and "5". Object
  // keys that are whole numbers are walked in ascending order, so the choices run from main to
  // whole even if this line were rearranged.
  const depths = useChoices("crawlDepth", { 1: "main", 2: "deeper", 5: "whole" });
  // Uses the same field name, `maxPages`, as the listing fields but another upper limit. The two
  // do not meet in one form, since the dialog's kind renders one group or the other.
  return (
    <>
      <RadioField name="crawlDepth" label={t("howMuchToRead")} options={depths} />
      <CollapsibleCard title={t("advancedCrawlToggle")} closed>
        <NumberField
          name="maxPages"
          label={t("maxPagesToRead")}
          hint={t("maxPagesToReadHint", { max: MOST_WEBSITE_PAGES })}
          min={1}
          max={MOST_WEBSITE_PAGES}
          required
        />
      </CollapsibleCard>
    </>
  );
}

/**
 * Stands in for the choice of scope when the dialog was opened from a widget's editor. Events get
 * no choice, just a note that they are for this widget; other kinds may be widened to the whole
 * brand.
 */
function OwnScopeField() {
  const { t } = useTranslation("concierge");
  if (useForm<SourceValues>().values.sourceKind === "events")
    return (
      <Callout iconName="info">
        <p>
          <strong>{t("justThisWidget")}</strong> {t("justThisWidgetHint")}
        </p>
      </Callout>
    );
  // The switch turns a scope of two values into on and off: "widget" is on, and switching off
  // writes "brand". The widget's id is already in the form from the initial values, so it need not
  // be asked for.
  return (
    <Field<string> name="scope">
      {({ id, value, set }) => (
        <SwitchField
          id={id}
          label={t("limitToThisWidget")}
          description={t("limitToThisWidgetHint")}
          checked={value === "widget"}
          onChange={(_, isOn) => set(isOn ? "widget" : "brand")}
        />
      )}
    </Field>
  );
}

/**
 * The field for the id follows the chosen scope: a widget picker, an event search, or nothing for
 * the whole brand. Both id fields are marked as required, but only the one on screen belongs to
 * the current scope.
 */
function ScopeFields({ brandId }: { brandId: string }) {
  const { t } = useTranslation("concierge");
  const { scope, sourceKind } = useForm<SourceValues>().values;
  const scopes = useChoices("scope", { brand: "brand", widget: "widget", event: "event" });
  return (
    <>
      <RadioField
        name="scope"
        label={sourceKind === "events" ? t("whichWidgetsMentionEvents") : t("whereReferenceApply")}
        options={scopes}
      />
      {scope === "widget" && <ConciergeWidgetPicker brandId={brandId} />}
      {scope === "event" && (
        <EventField
          name="eventId"
          brandId={brandId}
          label={t("eventScopeField")}
          placeholder={t("searchEvents")}
          searchDelay={400}
          required
        />
      )}
    </>
  );
}

function ConciergeWidgetPicker({ brandId }: { brandId: string }) {
  const { t } = useTranslation("concierge");
  const { widgetId } = useForm<SourceValues>().values;
  const widgets = useQuery(conciergeWidgetsQuery({ kind: "brand", brandId }));
  const known = widgets.data ?? [];
  // A saved widget can be absent from the list because the list is loading, could not be loaded or
  // no longer has it. It is then put in front as a nameless option: with "7" saved and "3" and "5"
  // known, the select offers 7, 3, 5 and shows the first by its number, so the present choice
  // stays visible.
  const unknown = widgetId && !known.some(({ id }) => id === widgetId) ? [{ id: widgetId, name: "" }] : [];
  // True only for a list that has loaded and is empty. While loading, the length is undefined, so
  // nobody is told too early that the brand has no widgets.
  const hasNone = widgets.data?.length === 0;
  return (
    <SelectField
      name="widgetId"
      label={t("widgetScopeField")}
      options={[...unknown, ...known].map(({ id, name }) => ({ value: id, label: name || t("widgetNumber", { id }) }))}
      placeholder={hasNone ? t("noWidgetsOnBrand") : t("pickWidget")}
      hint={widgets.isError ? t("couldNotLoadBrandWidgets") : hasNone && t("createWidgetFirst")}
      required
    />
  );
}

/**
 * Rendered for an existing source only, since a new one has nothing read yet. Extracted events are
 * shown once the source has been checked, and the summary once there is cached content.
 */
function SavedState({ brandId, source }: { brandId: string; source: ExternalSourceRecord }) {
  const { t } = useTranslation("concierge");
  // Read from the form and not from the source, so the toggle's label changes at once and not only
  // after saving.
  const { enabled } = useForm<SourceValues>().values;
  return (
    <>
      <ToggleField name="enabled" label={enabled ? t(`sourceEnabled_${source.sourceKind}`) : t("sourcePaused")} />
      {source.cachedContent && <SourceSummary brandId={brandId} source={source} />}
      {source.sourceKind === "events" && source.lastCheckedAt && (
        <>
          <SectionHeader level={3} title={t("eventsExtractedFromPage")} />
          <ExternalSourceEventsView brandId={brandId} sourceId={source.id} />
        </>
      )}
    </>
  );
}

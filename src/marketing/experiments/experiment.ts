/*
 * Reads experiments from the server's answers into typed records and turns the editor's form back
 * into request bodies. An answer is parsed by Experiment, formOf makes the form from it,
 * validateExperiment checks the form and bodyOf writes it. The parts of a variant's configuration
 * that the form has no field for travel along in rawConfig and raw, and buildVariantConfig lays
 * the edited values over them. The surface decides which part of a configuration is checked and
 * written.
 */
import { anyRecord, textOr } from "@/kernel/api/fallback-fields";
import { isObject, readList, readRecord, readText } from "@/kernel/api/loose-values";
import {
  field,
  flag,
  id,
  list,
  moment,
  number,
  oneOrNull,
  onlyList,
  optional,
  parse,
  record,
  text,
  version,
  type Infer,
  type Version,
} from "@/kernel/api/record";

const EXPERIMENT_TRAFFIC_MIN = 1;
const EXPERIMENT_TRAFFIC_MAX = 100;

const EVENT_PAGE = "event_page";
export const FAQ_SURFACE = "faq_below_pay_button";

/** The surface in the texts: any but the event page is that of the questions, whatever the server calls it. */
export const surfaceKind = (surface: string) => (surface === EVENT_PAGE ? EVENT_PAGE : FAQ_SURFACE);

export interface Variant {
  name: string;
  weight: number | null;
  isControl: boolean;
  alternativeViewId: string;
  faqItems: { question: string; answer: string; raw?: unknown }[];
  rawConfig?: unknown;
}

const StoredVariant = record({ id: text, name: text, weight: number, isControl: flag, config: anyRecord });

/**
 * Lifts the two settings the editor knows out of the configuration, whatever the surface is. The
 * whole configuration and each row are kept beside them, because buildVariantConfig needs both to
 * write back the keys that aren't edited here.
 */
const Variant = field((value): Variant & { id: string } => {
  const { id, name, weight, isControl, config } = parse(StoredVariant, value);
  const faqItems = readList(readRecord(config.faq_below_pay_button).items).map((raw) => {
    const { q, a } = readRecord(raw);
    return { question: parse(text, q), answer: parse(text, a), raw };
  });
  const alternativeViewId = parse(text, config.alternative_view_id);
  return { id, name, weight, isControl, alternativeViewId, faqItems, rawConfig: config };
});

const VariantResult = record({
  variantId: text,
  name: text,
  isControl: optional(flag),
  visitors: number,
  orders: number,
  tickets: number,
  revenue: number,
  currency: text,
});
export type VariantResult = Infer<typeof VariantResult>;

/** They may come within a record, which is empty before the start. */
const Results = field((sent) =>
  parse(list(VariantResult), isObject(sent) && !Array.isArray(sent) ? onlyList(sent) || [] : sent),
);

/**
 * A surface other than the event page keeps the server's own word for it, so that a save can send
 * the same word back. One that is empty or can't be read counts as the event page.
 */
export const Experiment = record({
  id,
  name: text,
  revision: version,
  status: textOr("draft"),
  surface: field((value) => parse(oneOrNull(EVENT_PAGE), value) ?? (readText(value) || EVENT_PAGE)),
  trafficAllocation: number,
  variants: list(Variant),
  startedAt: moment,
  endedAt: moment,
  reason: text,
  results: Results,
});
export type Experiment = Infer<typeof Experiment>;

/** A result may only say which version it is of. */
export const namedResults = (results: VariantResult[], { variants }: Pick<Experiment, "variants">) =>
  results.map((result) => {
    // Without the check for an id, a variant with an empty id would match a result with an empty
    // variantId.
    const variant = variants.find(({ id }) => id && id === result.variantId);
    // The result's own flag wins, then that of its variant; a result without either is taken for a
    // treatment.
    const isControl = result.isControl ?? variant?.isControl ?? false;
    return { ...result, name: result.name || (variant?.name ?? ""), isControl };
  });

export type ExperimentAction = "start" | "pause" | "resume" | "complete";

export interface ExperimentForm {
  name: string;
  revision: Version;
  surface: string;
  trafficAllocation: number | null;
  variants: Variant[];
}

/**
 * The ids of the variants are left out, since the form has no field for them and bodyOf sends
 * none.
 */
export const formOf = ({ name, revision, surface, trafficAllocation, variants }: Experiment): ExperimentForm => ({
  name,
  revision,
  surface,
  trafficAllocation,
  variants: variants.map(({ id: _id, ...variant }) => variant),
});

export const newVariant = (name: string, isControl = false): Variant => ({
  name,
  weight: 50,
  isControl,
  alternativeViewId: "",
  faqItems: [{ question: "", answer: "" }],
});

/**
 * The stored row is spread first, so the edited texts replace its q and a while its other keys
 * stay: { id: 4, q: "Old" } edited to " Q " gives { id: 4, q: "Q" } and the answer.
 */
const trimmedRows = ({ faqItems }: Variant) =>
  faqItems.map(({ question, answer, raw }) => ({ ...readRecord(raw), q: question.trim(), a: answer.trim() }));

/** Keys of the stored configuration that the editor doesn't know survive. */
export function buildVariantConfig(surface: string, variant: Variant): Record<string, unknown> {
  const stored = readRecord(variant.rawConfig);
  if (surface === EVENT_PAGE) {
    if (variant.isControl) return { ...stored, target: "main" };
    // The empty string has to be caught first, because Number("") is 0 and would go out as an id.
    const viewId = variant.alternativeViewId ? Number(variant.alternativeViewId) : null;
    return { ...stored, target: "alternative_view", alternative_view_id: viewId };
  }
  // The block is taken out so that the control goes back without any questions, even if it had
  // some stored.
  const { faq_below_pay_button: block, ...others } = stored;
  if (variant.isControl) return others;
  // Rows that lack a question or an answer are dropped here; validateVariant reports the
  // half-filled ones beforehand.
  const items = trimmedRows(variant).filter(({ q, a }) => q && a);
  return { ...others, faq_below_pay_button: { ...readRecord(block), enabled: true, items } };
}

/** The body for a new experiment, or for the values that have changed. */
export function bodyOf(form: ExperimentForm, changes: Partial<ExperimentForm> = form) {
  // The changes only tell which keys to send, while the values come from the whole form.
  const { surface } = form;
  const variants = form.variants.map((variant) => ({
    name: variant.name.trim(),
    weight: variant.weight,
    is_control: variant.isControl,
    config: buildVariantConfig(surface, variant),
  }));
  // Surface and variants go together, since each configuration is built for the surface. Changing
  // only the name sends just the name, and the revision isn't part of the body.
  return {
    ...("name" in changes && { name: form.name.trim() }),
    ...("trafficAllocation" in changes && { traffic_allocation: form.trafficAllocation }),
    ...(("surface" in changes || "variants" in changes) && { surface, variants }),
  };
}

type Translate = (key: string, values?: Record<string, unknown>) => string;

export function validateVariant({ surface }: Pick<ExperimentForm, "surface">, variant: Variant, t: Translate) {
  const errors: Partial<Record<keyof Variant, string>> = {};
  if (!variant.name.trim()) errors.name = t("validation.variantNameRequired");
  // An empty weight is null, which Number turns into 0, so it fails here as well.
  if (!(Number(variant.weight) > 0)) errors.weight = t("validation.weightPositive");
  if (!variant.isControl && surface === EVENT_PAGE) {
    if (!variant.alternativeViewId) errors.alternativeViewId = t("validation.alternativeViewRequired");
  } else if (!variant.isControl) {
    // A row that is blank on both sides is ignored as long as another one is complete. ["Q", "A"]
    // with ["", " "] passes, ["Q", "A"] with ["Q", ""] is incomplete, and ["Q", ""] alone counts
    // as having no questions.
    const rows = trimmedRows(variant);
    if (!rows.some(({ q, a }) => q && a)) errors.faqItems = t("validation.faqRequired");
    else if (rows.some(({ q, a }) => !q !== !a)) errors.faqItems = t("validation.faqRowIncomplete");
  }
  return Object.keys(errors).length ? errors : undefined;
}

export function validateExperiment(form: ExperimentForm, t: Translate) {
  const { trafficAllocation: traffic, variants } = form;
  const [min, max] = [EXPERIMENT_TRAFFIC_MIN, EXPERIMENT_TRAFFIC_MAX];
  const errors: Partial<Record<keyof ExperimentForm, string | ReturnType<typeof validateVariant>[]>> = {};
  if (!form.name.trim()) errors.name = t("validation.nameRequired");
  if (traffic === null) errors.trafficAllocation = t("validation.trafficRequired");
  else if (!Number.isInteger(traffic) || traffic < min || traffic > max)
    errors.trafficAllocation = t("validation.trafficRange", { min, max });

  // The list keeps one place per variant, undefined where there is no error, so that an error can
  // be found by its variant's index. A fault of the whole set, such as two controls, takes
  // precedence and is a plain text instead.
  const ofVariants = variants.map((variant) => validateVariant(form, variant, t));
  if (variants.filter(({ isControl }) => isControl).length !== 1) errors.variants = t("validation.oneControl");
  else if (variants.length < 2) errors.variants = t("validation.oneTreatment");
  else if (ofVariants.some(Boolean)) errors.variants = ofVariants;
  return errors;
}

/*
 * Converts a concierge widget between its stored shape, the form's values and the request body,
 * and checks the values before they are sent. Opening a widget fills gaps with defaults and splits
 * its sites and knowledge into editable parts; building a payload joins them again. A save of an
 * existing widget takes three copies, the stored one now, the one editing began from and the
 * user's, and rejects contested topics before it merges. The differences are then taken against
 * the stored copy. Hints, validation and payloads share the same knowledge writer, so they measure
 * the same text.
 */
import { isObject } from "@/kernel/api/loose-values";
import { changesOf, collisionWith, isSame, isTaken, withEdits } from "@/kernel/form/form-values";
import { failing, isSiteAddress, themeProblems } from "@/kernel/site-widgets/widget-checks";
import { byteSize } from "@/kit/values/byte-size";
import type { ConciergeScope, ConciergeWidget } from "../../concierge-widgets";

export type Translate = (key: string, values?: Record<string, unknown>) => string;

export const KB = 1024;
/**
 * The lengths are compared with a string's length, the byte limits with byteSize, so accents and
 * emoji use up the latter faster. The two knowledge limits are whole multiples of KB because their
 * messages divide by it, giving 16 and 64.
 */
export const LIMITS = {
  nameLength: 120,
  welcomeBytes: 1000,
  toneBytes: 2000,
  topicNameLength: 80,
  topicBytes: 16 * KB,
  knowledgeBytes: 64 * KB,
  customCssBytes: 16_000,
};

/** The colours of the theme, each with the key of its label. */
export const THEME_COLORS = {
  primary_color: "primaryColor",
  accent_color: "accentColor",
  background_color: "background",
  surface_color: "surface",
  text_color: "text",
  muted_text_color: "mutedText",
};

/**
 * A function because the bubble's label is translated. Its keys also fill whatever a stored theme
 * leaves out.
 */
const defaultTheme = (t: Translate): Record<string, unknown> => ({
  primary_color: "#2B50D6",
  accent_color: "#BBBFF4",
  background_color: "#FFFFFF",
  surface_color: "#F3F1ED",
  text_color: "#1D2026",
  muted_text_color: "#555A65",
  border_radius: "12px",
  position: "bottom-right",
  bubble_label: t("defaults.bubbleLabel"),
  header_title: "",
  header_subtitle: "",
  font_family: "",
  inherit_host_styles: false,
});

export interface KnowledgeTopic {
  category: string;
  content: string;
}

/**
 * Expects trimmed text. Valid JSON that starts with "[" can only be an array, which is what makes
 * the return type true; anything else, broken lists included, gives undefined and is treated as
 * prose.
 */
function listIn(text: string): unknown[] | undefined {
  try {
    return text.startsWith("[") ? JSON.parse(text) : undefined;
  } catch {
    return undefined;
  }
}

/** The stored text is a JSON list of topics, or prose from before there were topics. */
export function parseKnowledgeBase(stored: string | null | undefined, t: Translate): KnowledgeTopic[] {
  if (!stored?.trim()) return [];
  const textOf = (value: unknown) => (typeof value === "string" ? value : "");
  const topics = listIn(stored.trim())?.filter(isObject);
  // The fallback is for undefined only: a stored "[]" gives no topics, while prose becomes one
  // topic that keeps the original, untrimmed text.
  return (
    topics?.map(({ category, content }) => ({ category: textOf(category), content: textOf(content) })) ?? [
      { category: t("defaults.generalNotes"), content: stored },
    ]
  );
}

/**
 * Picks the two fields by hand, which keeps the `key` that withOneList adds out of the stored
 * text. No topics give an empty text, not "[]".
 */
export const writeKnowledgeBase = (topics: KnowledgeTopic[]): string =>
  topics.length ? JSON.stringify(topics.map(({ category, content }) => ({ category, content }))) : "";

/** One topic alone may fill the whole knowledge base. */
export const isSplit = (topics: KnowledgeTopic[]): boolean => topics.filter(({ content }) => content.trim()).length > 1;

export function conciergeWidgetToForm(widget: ConciergeWidget, t: Translate) {
  // The wildcard becomes a flag of its own, and the first remaining site becomes the primary one.
  // Stored a, b and "*" give a as primary, b as additional and the flag on; with no sites the
  // primary is blank.
  const [primaryOrigin = "", ...additionalOrigins] = widget.allowedOrigins.filter((origin) => origin !== "*");
  // Stored theme values win over the defaults, and keys the form doesn't know are kept. The two
  // brand-wide settings count as on where the widget has no value for them.
  return {
    scope: widget.scope,
    manufacturerId: widget.manufacturerId,
    eventId: widget.eventId,
    name: widget.name,
    primaryOrigin,
    additionalOrigins,
    allowWildcardOrigin: widget.allowedOrigins.includes("*"),
    welcomeMessage: widget.welcomeMessage,
    suggestedMessages: widget.suggestedMessages,
    persistentSuggestions: widget.persistentSuggestions,
    toneOfVoice: widget.toneOfVoice,
    knowledgeItems: parseKnowledgeBase(widget.knowledgeBase, t),
    themeConfig: { ...defaultTheme(t), ...widget.themeConfig },
    customCss: widget.customCss,
    escalationRoute: widget.escalationRoute,
    enabled: widget.enabled,
    acceptManualTableEnquiries: widget.acceptManualTableEnquiries,
    includeBrandwideExternalSources: widget.includeBrandwideExternalSources ?? true,
    includeBrandwideExternalKnowledge: widget.includeBrandwideExternalKnowledge ?? true,
  };
}
/**
 * Derived from the mapping above, so a field added there must also be supplied by newWidgetForm.
 */
export type ConciergeWidgetFormValues = ReturnType<typeof conciergeWidgetToForm>;

export const newWidgetForm = (scope: ConciergeScope, t: Translate): ConciergeWidgetFormValues => ({
  scope: scope.kind,
  manufacturerId: scope.kind === "brand" ? scope.brandId : "",
  eventId: "",
  name: "",
  primaryOrigin: "",
  additionalOrigins: [],
  allowWildcardOrigin: false,
  welcomeMessage: t("defaults.welcomeMessage"),
  suggestedMessages: [],
  persistentSuggestions: false,
  toneOfVoice: t("defaults.toneOfVoice"),
  knowledgeItems: [],
  themeConfig: defaultTheme(t),
  customCss: "",
  escalationRoute: scope.kind === "brand" ? "brand" : "ksr_support",
  enabled: true,
  acceptManualTableEnquiries: false,
  includeBrandwideExternalSources: true,
  includeBrandwideExternalKnowledge: true,
});

/**
 * Trims first, so that a text of spaces alone is dropped as well.
 */
const filled = (texts: string[]) => texts.map((text) => text.trim()).filter(Boolean);

/**
 * An id that the scope has no use for, or that is blank, is sent as null. The wildcard goes last
 * in the sites, and its confirmation is present only when it is on, since spreading false adds no
 * key.
 */
export const conciergeFormToPayload = (values: ConciergeWidgetFormValues) => ({
  scope: values.scope,
  manufacturer_id: (values.scope !== "platform" && values.manufacturerId) || null,
  event_id: (values.scope === "event" && values.eventId) || null,
  name: values.name.trim(),
  allowed_origins: filled([values.primaryOrigin, ...values.additionalOrigins, values.allowWildcardOrigin ? "*" : ""]),
  ...(values.allowWildcardOrigin && { confirm_wildcard_origin: true }),
  welcome_message: values.welcomeMessage,
  suggested_messages: filled(values.suggestedMessages),
  persistent_suggestions: values.persistentSuggestions,
  tone_of_voice: values.toneOfVoice,
  knowledge_base: writeKnowledgeBase(values.knowledgeItems),
  theme_config: values.themeConfig,
  custom_css: values.customCss,
  escalation_route: values.escalationRoute,
  enabled: values.enabled,
  accept_manual_table_enquiries: values.acceptManualTableEnquiries,
  include_brandwide_external_sources: values.includeBrandwideExternalSources,
  include_brandwide_external_knowledge: values.includeBrandwideExternalKnowledge,
});

/** The body that changes a saved widget, and leaves a colleague's changes to anything else. */
export function conciergeChangesToPayload(saved: ConciergeWidgetFormValues, values: ConciergeWidgetFormValues) {
  const body = conciergeFormToPayload(values);
  // The confirmation isn't a setting, so it is taken out of the comparison. With the wildcard on
  // in both copies it would show no difference, yet a change of sites needs it; it is added back
  // exactly when allowed_origins is sent with the wildcard on.
  const { confirm_wildcard_origin: _, ...changes } = changesOf(conciergeFormToPayload(saved), body);
  const needsConfirmation = changes.allowed_origins && body.confirm_wildcard_origin;
  return { ...changes, ...(needsConfirmation && { confirm_wildcard_origin: true }) };
}

/** The sites are one list, whichever of them stands first, and a topic goes by its name. */
const withOneList = (values: ConciergeWidgetFormValues): ConciergeWidgetFormValues => ({
  ...values,
  primaryOrigin: "",
  additionalOrigins: filled([values.primaryOrigin, ...values.additionalOrigins]),
  knowledgeItems: values.knowledgeItems.map((topic) => ({ ...topic, key: topic.category })),
});

/** Whether two people have written about the same topic. */
function isTopicContested(...copies: [now: KnowledgeTopic[], saved: KnowledgeTopic[], own: KnowledgeTopic[]]): boolean {
  // Names come from all three copies, so a topic that somebody added, removed or renamed is looked
  // at too.
  const names = copies.flat().map(({ category }) => category);
  return names.some((name) => {
    const [theirs, known, own] = copies.map((topics) => topics.filter(({ category }) => category === name));
    // A topic the user left alone is not contested, whatever the colleague did with it. With
    // "Free" saved, "Full" stored now and "Five pounds" from the user, it is. A renamed topic
    // leaves the user's list for the old name empty, which counts as a change.
    return !isSame(own, known) && isTaken(theirs, known, own);
  });
}

/**
 * The user's edits on top of the widget as it is now: everybody's sites, topics and suggestions stay. Where somebody else
 * has changed the same topic, it throws a conflict, which the form settles.
 */
export function conciergeEditsToPayload(now: ConciergeWidgetFormValues, saved: typeof now, values: typeof now) {
  // Has to come before the merge, which would otherwise have to combine two versions of one topic.
  if (isTopicContested(now.knowledgeItems, saved.knowledgeItems, values.knowledgeItems)) throw collisionWith(now);
  // The three copies must have the same shape before they are compared. With the primary site
  // folded into the list, swapping which site stands first is a change to one list, not to two
  // fields.
  const [stored, before, after] = [now, saved, values].map(withOneList);
  // Compared with the widget as stored now, not with `saved`, so the body holds what the merge
  // really changes there. A merged list is sent whole, colleagues' entries included.
  return conciergeChangesToPayload(stored!, withEdits(stored!, before!, after!));
}

function checkKnowledge(topics: KnowledgeTopic[], t: Translate) {
  const { topicNameLength, topicBytes, knowledgeBytes } = LIMITS;
  // A lone topic has no limit of its own here; the check on the whole text below still bounds it.
  const topicLimit = isSplit(topics) ? topicBytes : Infinity;
  // A blank name is judged after trimming, but the length counts the outer spaces. A missing name
  // is reported in place of the length check.
  const ofTopics = topics.map(({ category, content }) =>
    failing({
      category: category.trim()
        ? category.length > topicNameLength && t("validation.topicNameTooLong", { max: topicNameLength })
        : t("validation.addTopicName"),
      content: byteSize(content) > topicLimit && t("validation.topicContentTooLong", { max: topicBytes / KB }),
    }),
  );
  const isTooLong = byteSize(writeKnowledgeBase(topics)) > knowledgeBytes;
  // Faults in single topics come first, as they point to a field. The message about the total
  // belongs to the list as a whole and appears only when no topic has a fault.
  return failing(ofTopics) ?? (isTooLong && t("validation.knowledgeBaseTooLong", { max: knowledgeBytes / KB }));
}

/**
 * Gives an object shaped like the values, with a message where a check fails, or an empty object
 * when nothing is wrong.
 */
export function validateConciergeWidget(values: ConciergeWidgetFormValues, t: Translate): object {
  const { scope, name } = values;
  const checkSite = (site: string) => !isSiteAddress(site) && t("validation.fullUrl");
  // Passes the limit itself to the message, in bytes, unlike the knowledge checks, which speak of
  // KB.
  const checkSize = (text: string, max: number, key: string) => byteSize(text) > max && t(key, { max });
  // A check that passes yields false or nothing, and `failing` sifts out the messages. A brand is
  // required for every scope except the platform, an event only for the event scope. Additional
  // sites are checked in place, so a message keeps the index of its row.
  const problems = failing({
    name: name.trim()
      ? name.length > LIMITS.nameLength && t("validation.maxCharacters", { max: LIMITS.nameLength })
      : t("common:required"),
    manufacturerId: scope !== "platform" && !values.manufacturerId && t("validation.pickBrand"),
    eventId: scope === "event" && !values.eventId && t("validation.pickEvent"),
    primaryOrigin: checkSite(values.primaryOrigin),
    additionalOrigins: failing(values.additionalOrigins.map(checkSite)),
    welcomeMessage: checkSize(values.welcomeMessage, LIMITS.welcomeBytes, "validation.welcomeBytes"),
    toneOfVoice: checkSize(values.toneOfVoice, LIMITS.toneBytes, "validation.toneBytes"),
    knowledgeItems: checkKnowledge(values.knowledgeItems, t),
    themeConfig: failing(
      themeProblems(values.themeConfig, Object.keys(THEME_COLORS), {
        hexColor: t("validation.hexColor"),
        borderRadius: t("validation.borderRadius"),
      }),
    ),
    customCss: checkSize(values.customCss, LIMITS.customCssBytes, "validation.customCssBytes"),
  });
  return problems ?? {};
}

// A series groups the editions of a recurring show: the events that are named, and those that its rule takes in.
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { failureDetails, failureStatus } from "@/kernel/api/failures";
import { readRecord, toNumberOr } from "@/kernel/api/loose-values";
import {
  contentOf,
  field,
  flag,
  id,
  list,
  moment,
  number,
  optional,
  parse,
  readAnswer,
  readSaved,
} from "@/kernel/api/record";
import { record, text, toSnakeCase, version, type Infer, type Schema, type Version } from "@/kernel/api/record";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * The app's own form of a rule. An unset text term is null and an unset choice of venues is an
 * empty list, which toBody relies on when it drops what isn't set.
 */
export interface SeriesMatchRule {
  nameContains: string | null;
  nameStartsWith: string | null;
  venueIds: string[];
}

const SentRule = record({ nameContains: text, nameStartsWith: text, venueIds: list(id) });
/**
 * An empty text becomes null here, so the rest of the app has one form of "not set" to test for.
 * Both a saved series and a suggested one read their rule through this field.
 */
const matchRule = field((value): SeriesMatchRule => {
  const { nameContains, nameStartsWith, venueIds } = parse(SentRule, readRecord(value));
  return { nameContains: nameContains || null, nameStartsWith: nameStartsWith || null, venueIds };
});

export const EventSeries = record({
  id,
  name: text,
  description: text,
  matchRule,
  isPublic: flag,
  slug: text,
  publicPath: text,
  eventCount: optional(number),
  lockVersion: version,
});
export type EventSeries = Infer<typeof EventSeries>;

const SeriesSuggestion = record({
  name: text,
  suggestedRule: matchRule,
  events: list(record({ eventId: id })),
  eventCount: number,
});
export type SeriesSuggestion = Infer<typeof SeriesSuggestion>;

const SeriesEvent = record({
  id,
  displayName: text,
  startDate: moment,
  endDate: moment,
  timezone: text,
  flagPostponed: flag,
  postponedStart: moment,
  imageURL: text,
  thumbnailURL: text,
  owner: record({ displayName: text }),
  venue: optional(record({ displayName: text, name: text })),
});
export type SeriesEvent = Infer<typeof SeriesEvent>;

/**
 * Both texts are read because toOptions shows the label where the name is empty.
 */
const PickerEntry = record({ id, name: text, label: text });

/**
 * The page and perPage are the values that were asked for after they were put in range. They
 * aren't read from the answer.
 */
interface SeriesPickerPage {
  options: { id: string; name: string }[];
  selected: { id: string; name: string } | null;
  page: number;
  perPage: number;
  hasMore: boolean;
}

/** What is left out isn't sent. */
export interface SeriesInput {
  name?: string;
  description?: string | null;
  matchRule?: SeriesMatchRule;
  eventIds?: string[];
  isPublic?: boolean;
  slug?: string | null;
  slugAuto?: boolean;
}

/** The series can only go once the automatic messages that are sent for it are paused. Its cause is the refusal. */
export class SeriesInUseError extends Error {
  override name = "SeriesInUseError";
  /** 0 where the server doesn't say how many. */
  readonly messageCount: number;

  constructor(cause: unknown) {
    super("Automatic messages are sent for this series.", { cause });
    this.messageCount = toNumberOr(failureDetails(cause).count);
  }
}

/**
 * Besides being the address of the requests, this is what seriesKey builds its cache keys from, so
 * a change here moves both together.
 */
export const seriesPath = (brandId: string): string => `brand/${brandId}/event-series`;

const rowsOf = <Row>(of: Schema<Row>, value: unknown): Row[] => parse(listOrNone(of), value);
const getRows = async <Row>(of: Schema<Row>, path: string) => rowsOf(of, contentOf((await apiClient.get(path)).data));
/**
 * Ids are texts here. Number("") is 0 and Number("odd") is NaN, and neither is above 0, so such
 * rows drop out.
 */
const hasId = (row: { id: string }) => Number(row.id) > 0;
const toOptions = (value: unknown) =>
  rowsOf(PickerEntry, value)
    .filter(hasId)
    .map((entry) => ({ id: entry.id, name: entry.name || entry.label }));
/**
 * Brings a page or size to a whole number of at least 1: 2.7 gives 2 and -3 gives 1. NaN and the
 * infinities give the usual value instead.
 */
const whole = (value: number, usual: number) => (Number.isFinite(value) ? Math.max(1, Math.trunc(value)) : usual);

/**
 * Builds the body for both create and update. A rule of nameContains "Gala", nameStartsWith null
 * and no venues keeps only its first term, and a rule with nothing set goes as an empty record.
 * Without a rule in the input, terms stays undefined. The rest passes on as given, so a null
 * description or slug remains null and isn't dropped like a null term.
 */
function toBody({ name, matchRule: rule, ...rest }: SeriesInput & { lockVersion?: Version }) {
  const terms = rule && Object.fromEntries(Object.entries(toSnakeCase({ ...rule })).filter(([, term]) => isSet(term)));
  return toSnakeCase({ name: name?.trim(), matchRule: terms, ...rest });
}
/**
 * An empty list is truthy in JavaScript, so lists need the check of their length.
 */
const isSet = (term: unknown) => (Array.isArray(term) ? term.length > 0 : !!term);

export const EventSeriesService = {
  list: (brandId: string) => getRows(EventSeries, seriesPath(brandId)),

  async pickerOptions(
    brandId: string,
    search = "",
    selectedId = "",
    page = 1,
    perPage = 25,
  ): Promise<SeriesPickerPage> {
    // A perPage of 80 becomes 50 and one of 0 becomes 1. The same numbers go into the request and
    // into the returned page.
    const place = { page: whole(page, 1), perPage: Math.min(50, whole(perPage, 25)) };
    // With no usable id this is false, and spreading false adds no parameter.
    const selected = Number(selectedId) > 0 && { selected_id: selectedId };
    const params = { q: search.trim(), page: place.page, per_page: place.perPage, ...selected };
    const body = readRecord((await apiClient.get(`${seriesPath(brandId)}/picker-options`, { params })).data);
    // The flag may stand in the body itself or under its meta. Where both have it, meta wins
    // because it is spread last.
    const { hasMore } = parse(record({ hasMore: flag }), { ...body, ...readRecord(body.meta) });
    // The selected entry is wrapped in a list so that it passes the same id check and label
    // fallback as the options. If it drops out there, selected is null.
    return { options: toOptions(body.data), selected: toOptions([body.selected])[0] ?? null, ...place, hasMore };
  },

  // A suggestion with a blank name or without events is left out.
  suggestions: async (brandId: string) =>
    (await getRows(SeriesSuggestion, `${seriesPath(brandId)}/suggestions`)).filter(
      ({ name, events }) => name.trim() && events.length > 0,
    ),

  create: async (brandId: string, input: SeriesInput & { name: string }, attempt?: Attempt) =>
    readAnswer(EventSeries, await apiClient.post(seriesPath(brandId), toBody(input), attempt)),

  // The type demands a lockVersion, which create doesn't take. It travels in the body with the
  // other fields.
  update: async (brandId: string, seriesId: string, input: SeriesInput & { lockVersion: Version }, attempt?: Attempt) =>
    readSaved(EventSeries, await apiClient.patch(`${seriesPath(brandId)}/${seriesId}`, toBody(input), attempt), {
      id: seriesId,
    }),

  // Meant to be called up to twice. The first call goes without the flag, and a refusal comes back
  // as SeriesInUseError. A caller can then repeat it with pauseAutomaticMessages set.
  async remove(brandId: string, seriesId: string, pauseAutomaticMessages = false): Promise<void> {
    const params = pauseAutomaticMessages ? { pause_automatic_messages: 1 } : undefined;
    try {
      await apiClient.delete(`${seriesPath(brandId)}/${seriesId}`, { params });
    } catch (failure) {
      // Platforms have words of their own for this refusal.
      const mayBeInUse = [409, 422].includes(failureStatus(failure) ?? 0) && !pauseAutomaticMessages;
      // With the flag already set, a 409 or 422 is thrown on as it came, since offering to pause
      // the messages again would lead nowhere. Other failures are never wrapped.
      throw mayBeInUse ? new SeriesInUseError(failure) : failure;
    }
  },

  /** Null takes the event out of its series. */
  setEventSeries: (brandId: string, eventId: string, seriesId: string | null) =>
    apiClient.put(`brand/${brandId}/events/${eventId}/event-series`, { series_id: seriesId }),

  // An empty displayName counts as missing, hence || and not ??. Null means that neither name has
  // any text.
  async getEventName(eventId: string): Promise<string | null> {
    const names = readAnswer(record({ displayName: text, name: text }), await apiClient.get(`events/${eventId}/`));
    return names.displayName || names.name || null;
  },

  listEvents: async (brandId: string, seriesId: string) =>
    (await getRows(SeriesEvent, `${seriesPath(brandId)}/${seriesId}/events`)).filter(hasId),
};

/** All below `seriesPath`, which a write names to refresh them. */
export const seriesKey = (brandId: string, ...more: string[]) => [...keyOfPath(seriesPath(brandId)), ...more];

export const seriesListQuery = (brandId: string) =>
  queryOptions({ queryKey: seriesKey(brandId, "list"), queryFn: () => EventSeriesService.list(brandId) });

export const seriesSuggestionsQuery = (brandId: string) =>
  queryOptions({ queryKey: seriesKey(brandId, "suggestions"), queryFn: () => EventSeriesService.suggestions(brandId) });

/**
 * The series id stands before "events" in the key, so each series has a cache entry of its own.
 */
export const seriesEventsQuery = (brandId: string, seriesId: string) =>
  queryOptions({
    queryKey: seriesKey(brandId, seriesId, "events"),
    queryFn: () => EventSeriesService.listEvents(brandId, seriesId),
  });

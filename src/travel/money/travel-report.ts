import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { id, list, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { shiftClock } from "@/kernel/format/wall-clock";
import type { Attempt } from "@/kernel/form/useWrite";

/** "purchases" are what was booked for one event, "earnings" what travel has earned across brands and events. */
export type ReportMode = "purchases" | "earnings";

interface ReportChoices {
  bookingTypes: string[];
  /** Days, or "". */
  from: string;
  until: string;
  /** Earnings can be those of one brand or one event. */
  brandId?: string;
  eventId?: string;
}

export const reportPath = (mode: ReportMode, eventId = ""): string =>
  mode === "purchases" ? `event/${encodeURIComponent(eventId)}/travel-reports` : "v1/reports/travel";

/** The last day counts whole. */
export const reportBody = ({ bookingTypes, from, until, brandId, eventId }: ReportChoices) => ({
  booking_types: bookingTypes,
  date_from: from ? `${from}T00:00:00Z` : null,
  date_to: until ? `${shiftClock(until, { days: 1 })}T00:00:00Z` : null,
  ...(brandId && { brand_id: Number(brandId) }),
  ...(eventId && { event_id: Number(eventId) }),
});

/** These are sent with a token that only a page of the dashboard can ask for. */
async function postWithCsrf(path: string, body: object, attempt: Attempt) {
  const { data } = await apiClient.get<unknown>("session/csrf-token");
  const token = readText(readRecord(readRecord(data).data).csrf_token);
  if (!token) throw new Error("Session validation unavailable");
  return apiClient.post<unknown>(path, { ...body, _csrf_token: token }, attempt);
}

const StartedReport = record({ taskId: id });

export const startReport = async (path: string, choices: ReportChoices, attempt: Attempt): Promise<string> =>
  readAnswer(StartedReport, await postWithCsrf(path, reportBody(choices), attempt)).taskId;

const TravelReport = record({
  /** "created", "queued" or "processing" while it is being made. */
  status: text,
  actions: list(record({ id, type: text })),
});
type TravelReport = Infer<typeof TravelReport>;

export const isBeingMade = ({ status }: Pick<TravelReport, "status">): boolean =>
  ["created", "queued", "processing"].includes(status);

export const reportQuery = (path: string, taskId: string) => ({
  ...recordQuery({ path: `${path}/${taskId}`, of: TravelReport }),
  retry: false,
});

export const cancelReport = async (path: string, taskId: string, attempt: Attempt): Promise<TravelReport> =>
  readAnswer(TravelReport, await postWithCsrf(`${path}/${taskId}/cancel`, {}, attempt));

/*
 * Covers the publishing logic without rendering a dialog: which status and body a set of options
 * leads to, how failures end, who needs the identity check, and which moments a schedule may have.
 * The toasts and the white-label configuration are shared between tests, so both are reset after
 * each one.
 */
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { setWhiteLabelConfig } from "@/kernel/frame/white-label";
import { isDayAllowed, isTimeAllowed } from "@/kit/date-picker/date-values";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { loadTexts } from "@/test/texts";
import { testUser } from "@/test/users";
import { needsIdentityCheck, processEventPublish, type PublishOptions } from "./process-event-publish";
import { earliestPublishTime, scheduleLimits } from "./schedule-limits";

beforeAll(() => loadTexts(["events"]));
afterEach(() => {
  setWhiteLabelConfig({});
  for (const { id } of shownToasts()) closeToast(id);
});

const AT = "2030-05-01T18:30:00";

// The columns are the options, the expected status, the expected body, a part of the notice and
// its duration in milliseconds. The first row has a `scheduled_at` that must be emptied because
// the event is published at once; the last keeps it because `data.status` outranks `isPublish`.
test.each<[Partial<PublishOptions>, string, object, string, number]>([
  [{ isPublish: true, data: { scheduled_at: AT } }, "published", { scheduled_at: "" }, "Event published", 3000],
  [{ isPublish: false }, "unpublished", {}, "Event unpublished", 3000],
  [{ currentStatus: "unpublished" }, "published", { scheduled_at: "" }, "Event published", 3000],
  [{ currentStatus: "draft" }, "unpublished", {}, "Event unpublished", 3000],
  [{}, "published", { scheduled_at: "" }, "Event published", 3000],
  [
    { isPublish: true, data: { status: "scheduled", scheduled_at: AT } },
    "scheduled",
    { status: "scheduled", scheduled_at: AT },
    "1 May 2030, 18:30",
    5000,
  ],
])("%j asks for %s", async (options, status, body, notice, autoClose) => {
  const updateEventStatus = vi.fn(async () => {});
  await processEventPublish({ eventId: "7", updateEventStatus, ...options });
  expect(updateEventStatus).toHaveBeenCalledWith("7", status, body);
  // The array must match in length too, so a second toast would fail the test.
  expect(shownToasts()).toMatchObject([{ message: expect.stringContaining(notice), autoClose }]);
});

test("a refused change ends quietly and isn't busy afterwards; a failed refetch is still a success", async () => {
  // Serves first as the refused update, then as the failing refetch.
  const fail = () => Promise.reject(new Error("No"));
  const told = { setLoading: vi.fn(), onSuccess: vi.fn(), onFinally: vi.fn() };
  await processEventPublish({ eventId: "7", updateEventStatus: fail, ...told });
  expect(told.setLoading.mock.calls).toEqual([[true], [false]]);
  expect(told.onFinally).toHaveBeenCalledOnce();
  expect(shownToasts()).toEqual([]);

  await processEventPublish({ eventId: "7", updateEventStatus: async () => {}, fetchEvent: fail, ...told });
  // The mocks are shared by both runs, so a single call also proves that the refused run reported
  // no success.
  expect(told.onSuccess.mock.calls).toEqual([["published", ""]]);
});

test("an unverified user is stopped, unless payments are connected or the partner skips the step", () => {
  const unverified = testUser({ verifyInfo: null });
  // The first case meets none of the three exemptions; each later one meets exactly one, which
  // shows that any of them is enough.
  expect(needsIdentityCheck(unverified, {})).toBe(true);
  expect(needsIdentityCheck(testUser(), {})).toBe(false);
  expect(needsIdentityCheck(unverified, { flagIsStripeConnected: true })).toBe(false);
  setWhiteLabelConfig({ global: { behavior: { skipIDVerificationStep: true } } });
  expect(needsIdentityCheck(unverified, {})).toBe(false);
});

test("at 23:50 at the venue, publishing can be scheduled from 00:06 of the next day", () => {
  // 14:50:30 UTC is 23:50:30 in Tokyo. Sixteen minutes later it is 00:06:30 on the next day, and
  // the seconds are cut to 00.
  const earliest = earliestPublishTime("Asia/Tokyo", Date.parse("2030-05-01T14:50:30Z"));
  expect(earliest).toBe("2030-05-02T00:06:00");
  const limits = scheduleLimits(earliest);
  expect(isDayAllowed(new Date(2030, 4, 1), limits)).toBe(false);
  // Months count from zero, so 4 is May. 00:05 is too early and 00:06 is the limit itself;
  // midnight on 3 May passes because the time of day counts on the first day alone.
  const moments = [new Date(2030, 4, 2, 0, 5), new Date(2030, 4, 2, 0, 6), new Date(2030, 4, 3)];
  expect(moments.map((moment) => isTimeAllowed(moment, limits))).toEqual([false, true, true]);
});

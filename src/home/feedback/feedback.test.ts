/*
 * Checks with fake timers and a mocked `post` which texts are sent, how they are cut and how long
 * sending takes.
 */
import { expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import { FEEDBACK_MAX_LENGTH, submitDashboardFeedback } from "./feedback";

test("blanks send nothing; a long text is cut, and even a quick answer takes two seconds", async () => {
  vi.useFakeTimers();
  const post = vi.spyOn(apiClient, "post").mockResolvedValue({ data: {}, status: 201, headers: new Headers() });
  expect(await submitDashboardFeedback(" \n ")).toBe(false);

  let isSent = false;
  void submitDashboardFeedback("x".repeat(FEEDBACK_MAX_LENGTH + 1)).then((answer) => (isSent = answer));
  // The mock answers at once, so only the minimum wait holds the promise back: unsent at 1999 ms,
  // sent at 2000.
  await vi.advanceTimersByTimeAsync(1999);
  expect(isSent).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  expect(isSent).toBe(true);
  // There is no address to read here.
  expect(post.mock.calls.map(([, body]) => body)).toMatchObject([
    { message: "x".repeat(FEEDBACK_MAX_LENGTH), page: null },
  ]);
});

/*
 * Checks how fetchCartEntry treats a 404 and a 500 from the server.
 */
import { expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import { fetchCartEntry } from "./carts";

/**
 * Rejects a single request in the shape of an axios error, so each call under test needs its own
 * answer.
 */
const answerWith = (status: number) =>
  vi.spyOn(apiClient, "get").mockRejectedValueOnce({ isAxiosError: true, response: { status } });

test("a server without the list of carts names none, but a failing one is no proof of empty carts", async () => {
  answerWith(404);
  expect(await fetchCartEntry("101", "202")).toBeUndefined();
  answerWith(500);
  await expect(fetchCartEntry("101", "202")).rejects.toMatchObject({ response: { status: 500 } });
});

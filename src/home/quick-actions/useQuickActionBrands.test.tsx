/*
 * Runs the brands hook against a stubbed fetch that serves numbered brands in pages of at most 100
 * and notes each offset it is asked for. The tests cover a list that exactly fills one page and a
 * list whose middle page fails.
 */
import { QueryClient, QueryClientProvider } from "@tanstack/react-query";
import { renderHook, waitFor } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { useQuickActionBrands } from "./useQuickActionBrands";

async function load(total: number, failingOffset?: number) {
  const asked: number[] = [];
  vi.stubGlobal("fetch", async (path: string) => {
    const offset = Number(new URL(path, "http://api.example").searchParams.get("offset"));
    asked.push(offset);
    if (offset === failingOffset) return new Response(null, { status: 500 });
    const data = Array.from({ length: Math.min(100, total - offset) }, (_, place) => ({ id: String(offset + place) }));
    return Response.json({ data, pagination: { offset, limit: 100, total } });
  });
  const client = new QueryClient();
  const { result } = renderHook(() => useQuickActionBrands(true, "test", true), {
    wrapper: ({ children }) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
  });
  // Waiting for isLoading alone would end too early: it is already false once the first page is
  // in, while the other pages are still on their way.
  await waitFor(() => expect(result.current.isLoading || result.current.isIncomplete).toBe(false));
  return { ...result.current, asked };
}

test("a list that fits its first page is asked for once", async () => {
  expect(await load(100)).toMatchObject({ asked: [0], isPartial: false });
});

// With 202 brands the offsets are 0, 100 and 200. The page at 100 answers with status 500, so "99"
// is followed directly by "200".
test("a page that fails leaves the others' brands, in order, with a warning and no error", async () => {
  const { brands, ...state } = await load(202, 100);
  expect(brands.slice(-3).map(({ id }) => id)).toEqual(["99", "200", "201"]);
  expect(state).toMatchObject({ isPartial: true, error: null });
});

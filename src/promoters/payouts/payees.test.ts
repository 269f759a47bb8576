/*
 * Checks that payeesQuery keeps newer figures when an answer with older marks comes in later.
 * shownAfter fakes the server's answer but goes through the real query client, so the results of
 * one call carry over to the next within a test.
 */
import { afterEach, expect, test, vi } from "vitest";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { payeesQuery } from "./payees";

afterEach(() => queryClient.clear());

/** What the query holds after the server has answered with this sum and mark. */
async function shownAfter(readyMinor: number, mark: number[] | null, search = "") {
  // The second record has no payee_id and has to drop out, as the tests expect a single figure.
  const data = [{ payee_id: 1, customer_id: "3", ready_minor: readyMinor }, { customer_id: "no payee id" }];
  const as_of = mark && { entry_id: mark[0], journal_entry_id: mark[1] };
  vi.spyOn(apiClient, "get").mockResolvedValue({ data: { data, as_of } } as never);
  const { key, fetchPage } = payeesQuery({ scope: "brand", id: "10" });
  const request = { page: 1, pageSize: 25, search };
  const { rows } = await queryClient.fetchQuery({
    queryKey: [...key, request],
    queryFn: ({ signal }) => fetchPage(request, signal),
    staleTime: 0,
  });
  return rows.map((row) => row.readyMinor);
}

// One mark that is lower is enough to make an answer older: 9, 5 loses to 10, 5 although the
// journal is level. Equal marks pass, and an answer without marks isn't compared.
test.for([
  [[10, 5], 200],
  [[11, 5], 200],
  [[9, 5], 100],
  [[10, 4], 100],
  [null, 200],
] as [number[] | null, number][])("after the mark 10, 5, an answer as of %j leaves %i", async ([mark, shown]) => {
  await shownAfter(100, [10, 5]);
  expect(await shownAfter(200, mark)).toEqual([shown]);
});

test("the mark holds across filters, and an older answer shows only where there is nothing else", async () => {
  await shownAfter(100, [10, 5]);
  await shownAfter(300, [12, 5], "ines");
  // The 12 came with another search but still outranks this 11, so the 100 cached for this request
  // stays. The search below has nothing cached and takes the 200.
  expect(await shownAfter(200, [11, 5])).toEqual([100]);
  expect(await shownAfter(200, [11, 5], "other")).toEqual([200]);
});

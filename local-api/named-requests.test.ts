/*
 * Checks how requests and answers are compared with the names the platform knows. strangeIn lists
 * what is unknown in a request, namedIn strips unknown names from an answer, and the last test
 * sees a running server refuse such a request.
 */
import { expect, onTestFinished, test } from "vitest";
import { namedIn, strangeIn } from "./named-requests.ts";
import { start } from "./server.ts";

const INVITATIONS = "/api/events/101/relationships/invitations/";
const JSON_API = "application/vnd.api+json";

// Each row holds a title, the method and address, the media type, the body and the expected
// complaints. An empty list means that nothing is strange, which is also the result for a path
// that isn't named.
test.each([
  ["a named search on a page", `GET ${INVITATIONS}?search_query=jo&page=2&per_page=10`, JSON_API, undefined, []],
  ["a filter of a list", `GET ${INVITATIONS}?options[filter_by][status][]=sent`, JSON_API, undefined, []],
  ["an unknown name", `GET ${INVITATIONS}?search=jo`, JSON_API, undefined, ["search"]],
  ["a missing slash", `GET ${INVITATIONS.slice(0, -1)}`, JSON_API, undefined, ["the last slash"]],
  [
    "an unknown member of a list's element",
    "POST /api/brand/10/banking/payout-batches",
    "application/json",
    { name: "Crew", items: [{ amount: "5" }, { amount: "5", sum: 5 }] },
    ["items.sum"],
  ],
  [
    "another media type",
    "GET /api/events/101/relationships/orders/?offset=0",
    "application/json",
    undefined,
    [`application/json instead of ${JSON_API}`],
  ],
  ["a path that isn't named", "POST /api/of-our-own?any=1", "application/json", { any: 1 }, []],
])("what the platform doesn't know: %s", (_, line, type, body, strange) => {
  const [method = "", address = ""] = line.split(" ");
  expect(strangeIn(method, new URL(address, "http://localhost"), type, body)).toEqual(strange);
});

test("an answer keeps what the platform names, in either writing, and keys that are no names", () => {
  const answer = {
    data: [{ id: "1", po_number: "7", poNumber: "7", ofOurOwn: 1, of_our_own: { id: "2" } }],
    totals: { GBP: 5, "2027-03-01": { ofOurOwn: 1 }, 12: null },
  };
  // The date and 12 stay as keys, but what lies under them is still stripped, hence the empty
  // object.
  const named = { data: [{ id: "1", po_number: "7", poNumber: "7" }], totals: { GBP: 5, "2027-03-01": {}, 12: null } };
  const inAnswerTo = (address: string) => namedIn("GET", new URL(address, "http://localhost"), answer);
  expect([inAnswerTo(INVITATIONS), inAnswerTo("/api/of-our-own")]).toEqual([named, answer]);
});

test("the server refuses by name what the platform doesn't know", async () => {
  const { url, stop } = await start();
  // Registered before the first expectation, so the server stops even when one fails.
  onTestFinished(stop);
  const answer = await fetch(`${url}${INVITATIONS}?search=jo`);
  expect([answer.status, await answer.text()]).toEqual([400, expect.stringContaining("search")]);
});

/*
 * Runs the API clients against a mocked `fetch` and checks both what they send and how their
 * failures read. Three ways to send the same GET share one table of tests, so they must agree on
 * address, headers, refusals, retries and the end of a session. The later tests cover what belongs
 * to one client alone, such as JSON:API records, media types, streamed answers and the keys of
 * repeated writes. The tests share the `server` mock and the cookies, which are cleared before
 * each test; a test sets its answer before it sends.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { formatError } from "@/kit/values/format-error";
import { loadTexts } from "@/test/texts";
import { apiClient, linkClient } from "./api-client";
import { apiFetch, hasApiStatus } from "./api-fetch";
import { getCookie, removeCookie, SESSION_COOKIE, setCookie } from "./cookies";
import {
  failureCode,
  failureMessage,
  fieldErrorsOf,
  isAbortError,
  isNetworkFailure,
  isVersionConflict,
  transportErrorDetails,
  unclearOutcome,
} from "./failures";
import { fileAddress } from "./file-address";
import { getSafeServerMessage, isConflictError } from "./http-errors";
import { jsonApiRequest } from "./json-api";
import { openJsonStream } from "./json-stream";
import { requestKeyHeader } from "./request-key";

// Awaited at the top level, not in a hook: the tables below are built while the tests are being
// collected, and one of them reads `transportErrorDetails` then.
await loadTexts();

const server = vi.fn<(address: string, request: RequestInit) => Promise<Response>>();
/**
 * Makes a new response for each call, because a body can be read only once and one test may send
 * several requests.
 */
const answerWith = (body: unknown, status = 200) =>
  server.mockImplementation(async () => Response.json(body, { status }));
/**
 * Looks at the last call alone, so a test with several requests has to read this after the one it
 * means.
 */
const sentHeaders = () => new Headers(server.mock.lastCall?.[1].headers);
/**
 * Turns a rejection into a value to look into. Both handlers go to one `then`, so the error thrown
 * for a request that succeeds isn't caught by the second and fails the test.
 */
const failureOf = (request: Promise<unknown>) =>
  request.then(
    () => expect.unreachable(),
    (failure: unknown) => failure,
  );

// The reset also drops answers that were queued for one call and not used up. Cookies outlive a
// test, so a session left behind would be sent by the next one.
beforeEach(() => {
  vi.stubGlobal("fetch", server.mockReset());
  for (const name of [SESSION_COOKIE, "affiliate_id", "irclickid"]) removeCookie(name);
});

const expired = { errors: [{ details: "Unauthorized", meta: { message: "Unauthorized", status: 401 } }] };

// The three spell the address and the list differently: `apiFetch` adds the brackets to `ids`
// itself, the others get them in the name. Parameters that are null or undefined must vanish from
// the query. All three are reads, which the tests of `Retry-After` below depend on, as writes
// aren't repeated.
describe.each<[string, () => Promise<unknown>]>([
  ["jsonApiRequest", () => jsonApiRequest("api/tours", { params: { "ids[]": [1, 2], q: undefined } })],
  ["apiFetch", () => apiFetch("/api/tours", { params: { ids: [1, 2], q: null } })],
  ["apiClient", () => apiClient.get("/tours", { params: { "ids[]": [1, 2] } })],
])("%s", (_name, request) => {
  test("sends the query, the session and the affiliate", async () => {
    setCookie(SESSION_COOKIE, "s1");
    // A semicolon separates the cookies in the combined header and "€" can't stand in a header at
    // all, so the value must arrive percent-encoded.
    setCookie("irclickid", "click;€1");
    setCookie("affiliate_id", "7");
    answerWith({});
    await request();
    expect(server.mock.lastCall).toMatchObject(["/api/tours?ids%5B%5D=1&ids%5B%5D=2", { credentials: "include" }]);
    expect(sentHeaders().get(SESSION_COOKIE)).toBe("s1");
    expect(sentHeaders().get("Additional-Cookies")).toBe("affiliate_id=7;irclickid=click%3B%E2%82%AC1");
  });

  // The refusal has one item, whose `meta.field` ties its words to a field; the same words also
  // serve as the message for the whole.
  test("a refusal gives its status, its words and its fields", async () => {
    answerWith({ errors: [{ code: "validation_failed", details: "Name is taken", meta: { field: "name" } }] }, 409);
    const failure = await failureOf(request());
    expect([hasApiStatus(failure, 409), isConflictError(failure), isNetworkFailure(failure)]).toEqual([
      true,
      true,
      false,
    ]);
    expect(failureMessage(failure)).toBe("Name is taken");
    expect(fieldErrorsOf(failure)).toEqual({ name: "Name is taken" });
  });

  // Words are taken from an item's `meta.error`, `details` or `message`, and an item goes before
  // the body's own message. A bare code such as "not_found" isn't a sentence for the user, and a
  // 500 keeps its inner words to itself. Both helpers have to give the same text.
  test.each([
    [404, { errors: [{ meta: { error: "This order doesn't exist." } }] }, "This order doesn't exist."],
    [409, { errors: [{ details: "Sold out" }], message: "Other" }, "Sold out"],
    [409, { errors: [{ message: "Taken" }] }, "Taken"],
    [404, { errors: [{ details: "not_found" }] }, "fallback"],
    [404, {}, "fallback"],
    [500, { message: "SQL failed" }, "fallback"],
  ])("a page that is refused with %i and %j reads %s", async (status, body, text) => {
    answerWith(body, status);
    const failure = await failureOf(request());
    expect([formatError(failure, "fallback"), getSafeServerMessage(failure, "fallback")]).toEqual([text, text]);
  });

  test.each([
    ["by name", { slug: ["Taken", "Too long"], name: "Missing" }],
    [
      "as items",
      [
        { field: "slug", message: "Taken" },
        { details: "Too long", meta: { field: "slug" } },
        { details: "Missing", meta: { field: "name" } },
      ],
    ],
  ])("fields that a refusal's meta lists %s", async (_case, errors) => {
    // The refusal is tried as an item of `errors` and as the whole body. Of the two messages for
    // `slug`, the first one stays.
    const refusal = { code: "validation_failed", details: "Validation failed", meta: { errors } };
    for (const body of [{ errors: [refusal] }, refusal]) {
      answerWith(body, 422);
      expect(fieldErrorsOf(await failureOf(request()))).toEqual({ slug: "Taken", name: "Missing" });
    }
  });

  // A sentence in `meta` goes before general `details`, so "It has begun." replaces "Validation
  // failed". A code in its place, or a status of 500, leads to the fallback.
  test.each([
    [409, { meta: { error: "This space has current holds." } }, "This space has current holds."],
    [422, { details: "Validation failed", meta: { message: "It has begun." } }, "It has begun."],
    [409, { meta: { error: "space_in_use" } }, "Fallback"],
    [500, { meta: { error: "SQL failed" } }, "Fallback"],
  ])("the reason that a %i has in %o is told as: %s", async (status, item, message) => {
    answerWith({ errors: [{ status, ...item }] }, status);
    expect(failureMessage(await failureOf(request()), "Fallback")).toBe(message);
  });

  // The answers are functions so that the rejection arises inside the test: a promise rejected
  // while the table is built would count as unhandled. Only the last row has words of its own
  // instead of the fallback, since no server has spoken.
  test.each([
    ["a plain message", () => Response.json({ message: "Sold out" }, { status: 400 }), "Sold out"],
    [
      "a fault's inner words",
      () => Response.json({ errors: [{ details: "SQL failed" }] }, { status: 500 }),
      "Fallback",
    ],
    ["an error page", () => new Response("<h1>Not found</h1>", { status: 404 }), "Fallback"],
    ["no answer", () => Promise.reject(new TypeError("Failed to fetch")), transportErrorDetails.request_failed],
  ])("the user's message for %s", async (_case, answer, message) => {
    server.mockImplementation(async () => answer());
    expect(failureMessage(await failureOf(request()), "Fallback")).toBe(message);
  });

  // `toUTCString` cuts off the milliseconds, up to 999 of them, so 1100 ahead leaves at least 101
  // to wait; with less than a second, the date could already be past and nothing would be asked
  // again. The function puts off reading the clock until the test runs.
  test.each([
    ["in seconds", () => "0.01"],
    ["as a date", () => new Date(Date.now() + 1100).toUTCString()],
  ])("a read that came too soon is asked again when the server says %s", async (_, after) => {
    const headers = { "Retry-After": after() };
    answerWith({});
    // The answer for one call goes first and the lasting one from `answerWith` after it: a 429,
    // then the success.
    server.mockImplementationOnce(async () => new Response("Too Many Requests", { status: 429, headers }));
    await request();
    expect(server).toHaveBeenCalledTimes(2);
  });

  test("an expired session is dropped, but not the one that has replaced it", async () => {
    answerWith(expired, 401);
    setCookie(SESSION_COOKIE, "old");
    // Not awaited yet: the cookie changes while the request is under way, so its 401 concerns
    // "old" and must leave "new" alone. The second request is sent with "new", and its refusal
    // removes it.
    const late = failureOf(request());
    setCookie(SESSION_COOKIE, "new");
    await late;
    expect(getCookie(SESSION_COOKIE)).toBe("new");
    await failureOf(request());
    expect(getCookie(SESSION_COOKIE)).toBeUndefined();
  });
});

// A URL parser resolves ".." and also its encoded form "%2e%2E", while "%2F" may become a slash
// only later on the way. All three must fail before `fetch` is called, with the status of a page
// that isn't there.
test.each(["brand/10/pass-types/../../x", "brand/10/pass-types/..%2F..%2Fx", "brand/10/pass-types/%2e%2E"])(
  "nothing is sent to %s, which leads elsewhere than it seems to",
  async (path) => {
    expect(await failureOf(apiClient.get(path))).toMatchObject({ status: 404 });
    expect(fileAddress(`/api/${path}`)).toBeNull();
    expect(server).not.toHaveBeenCalled();
  },
);

// Attributes move up to the record itself. The link to permission 5 is replaced by the resource
// from `included` with the same type and id, while `$original` keeps the resource as it was sent.
test("a JSON:API document becomes records with their related resources", async () => {
  const permission = { id: "5", type: "permission", attributes: { scope: "brand" } };
  const relationships = { permissions: { data: [{ id: "5", type: "permission" }] } };
  const person = { id: "1", type: "customer", attributes: { email: "a@b.example" }, relationships };
  answerWith({ data: [person], included: [permission] });
  expect((await jsonApiRequest("/api/members", null)).data).toEqual([
    {
      id: "1",
      type: "customer",
      email: "a@b.example",
      $original: person,
      $relationships: { permissions: [permission] },
    },
  ]);
});

// There is no `included` here, so the link itself is all there is to find; cutting it down to its
// type and id would lose the scope.
test("related resources that come in place keep their attributes", async () => {
  const permission = { id: "5", type: "permission", attributes: { scope: "brand" } };
  answerWith({
    data: { id: "1", type: "customer", attributes: {}, relationships: { permissions: { data: [permission] } } },
  });
  expect((await jsonApiRequest("/api/members/1")).data.$relationships).toEqual({ permissions: [permission] });
});

test("an empty answer is nothing, and an error page is unexpected", async () => {
  // A response with the status 204 may not have a body, hence the null.
  server.mockResolvedValueOnce(new Response(null, { status: 204 }));
  expect(await jsonApiRequest("/api/tours/1", { method: "DELETE" })).toBeUndefined();
  server.mockResolvedValueOnce(new Response("<html>", { status: 404 }));
  expect(await failureOf(jsonApiRequest("/api/tours"))).toMatchObject({
    errors: [{ code: "unexpected", status: 404 }],
  });
});

// The type follows the path, whether or not it has a leading slash or a query. A form gets no
// `Content-Type` from the client, because `fetch` must write that header itself with the boundary
// between the parts.
test.each([
  ["/events/101/relationships/orders/?limit=25", undefined, "application/vnd.api+json"],
  ["event/101/budget", undefined, "application/json"],
  ["event/101/promotion", {}, "application/vnd.api+json"],
  ["uploads", new FormData(), "application/json"],
])("the client speaks the media type of %s", async (path, body, type) => {
  answerWith({});
  await (body ? apiClient.post(path, body) : apiClient.get(path));
  expect(sentHeaders().get("Accept")).toBe(type);
  expect(sentHeaders().get("Content-Type")).toBe(body && !(body instanceof FormData) ? type : null);
});

// The request leaves with "s1", and the "s2" of its answer is kept only if the cookie is still
// "s1" by then. In the second row there is no cookie and in the third it is "s3", so both stay as
// they are.
test.each([
  ["kept", "s1", "s2"],
  ["left where the user has signed out since", undefined, undefined],
  ["left where somebody else has signed in since", "s3", "s3"],
])("the session that an answer brings is %s", async (_, meanwhile, session) => {
  setCookie(SESSION_COOKIE, "s1");
  server.mockResolvedValue(Response.json({}, { headers: { [SESSION_COOKIE]: "s2" } }));
  const request = apiClient.post("auth");
  removeCookie(SESSION_COOKIE);
  if (meanwhile) setCookie(SESSION_COOKIE, meanwhile);
  await request;
  expect(getCookie(SESSION_COOKIE)).toBe(session);
});

// After a 401 the client asks "/api/auth" whether the session still stands. Two refusals at the
// same time must share one such question. The empty object in its answer doesn't end the session,
// unlike the null in the next table.
test("a 401 to one request alone ends no session, and isn't told as its end", async () => {
  setCookie(SESSION_COOKIE, "s1");
  server.mockImplementation(async (address) =>
    address === "/api/auth" ? Response.json({ data: {} }) : Response.json({ message: "Unauthorized" }, { status: 401 }),
  );
  const [failure] = await Promise.all(["tasks/my", "tasks/all"].map((path) => failureOf(apiClient.get(path))));
  expect(getCookie(SESSION_COOKIE)).toBe("s1");
  expect(server.mock.calls.filter(([address]) => address === "/api/auth")).toHaveLength(1);
  expect(failureMessage(failure)).not.toMatch(/expired/);
});

// Null alone means that nobody is signed in. With `pendingTwoFactor` the session waits for its
// code, and dropping the cookie would make the user start over.
test.each([
  [{ data: null }, undefined],
  [{ data: null, pendingTwoFactor: true }, "s1"],
])("after a 401, a session of which the server says %o is %s", async (answer, left) => {
  setCookie(SESSION_COOKIE, "s1");
  server.mockImplementation(async (address) =>
    address === "/api/auth" ? Response.json(answer) : Response.json({}, { status: 401 }),
  );
  await failureOf(apiClient.get("tasks/my"));
  expect(getCookie(SESSION_COOKIE)).toBe(left);
});

// A `reason` counts as a code only where it looks like one, not as a sentence, and gives way to a
// `code` beside it.
test.each([
  [{ reason: "services_not_available" }, "services_not_available"],
  [{ reason: "The hold has run out" }, undefined],
  [{ code: "sold_out", reason: "no_beds" }, "sold_out"],
  [{ errors: [{ status: 409, meta: { reason: "services_not_available" } }] }, "services_not_available"],
  [{ errors: [{ code: "sold_out", meta: { reason: "no_beds" } }] }, "sold_out"],
  [{ errors: [{ code: "sold_out", meta: { error: "There are no beds." } }] }, "sold_out"],
])("the refusal %o has the code %s", async (body, code) => {
  answerWith(body, 409);
  expect(failureCode(await failureOf(apiClient.post("flights/1/services")))).toBe(code);
});

// The body that was sent must name a version, at any of the depths shown, and the answer must not
// give another reason such as "already_decided". A null version is none, and `conversion` merely
// contains the word. Without a version sent, a record in the answer tells of the conflict too, but
// an empty list doesn't.
test.each([
  [{ lock_version: 3 }, {}, true],
  [{ data: { attributes: { expectedRevision: 3 } } }, { code: "conflict" }, true],
  [{ version: 3 }, { code: "already_decided" }, false],
  [{ version: null, conversion: 3 }, {}, false],
  [{}, { data: { id: 1 } }, true],
  [{}, { data: [] }, false],
])("a 409 to %o with %o tells of a newer version: %s", async (sent, answer, isConflict) => {
  answerWith(answer, 409);
  expect(isVersionConflict(await failureOf(apiClient.patch("notes/1", sent)))).toBe(isConflict);
});

// Here the 401 is about the code that was typed in, not about the session, which has to survive
// for another try.
test("the client leaves a 401 to a caller that asks for it", async () => {
  setCookie(SESSION_COOKIE, "s1");
  answerWith({ message: "Wrong code" }, 401);
  await failureOf(apiClient.post("auth/code", {}, { skipUnauthorizedRedirect: true }));
  expect(getCookie(SESSION_COOKIE)).toBe("s1");
});

test("the client reads the refusal of a download, and fields listed by name", async () => {
  answerWith({ message: "Too long a range", errors: { to: ["At most a year", "Must be a day"] } }, 422);
  // The success would be a blob, but a refusal is read as JSON all the same; otherwise its message
  // and fields would be lost.
  const failure = await failureOf(apiClient.get("export", { responseType: "blob" }));
  expect(getSafeServerMessage(failure, "Fallback")).toBe("Too long a range");
  expect(fieldErrorsOf(failure)).toEqual({ to: "At most a year" });
});

test("of a change without an answer nobody knows whether it was made; a mere read has changed nothing", async () => {
  server.mockRejectedValue(new TypeError("Failed to fetch"));
  expect(unclearOutcome(await failureOf(apiClient.post("tours")))).toBeDefined();
  expect(unclearOutcome(await failureOf(apiClient.get("tours")))).toBeUndefined();

  // The line drops on the way, or was gone before.
  const line = vi.spyOn(navigator, "onLine", "get").mockReturnValueOnce(true).mockReturnValue(false);
  // The one `true` is used up by the first post, so that request may have reached the server
  // before the line dropped. For the second the browser is offline from the start, and nothing can
  // have been changed.
  expect(unclearOutcome(await failureOf(apiClient.post("tours")))).toBeDefined();
  expect(unclearOutcome(await failureOf(apiClient.post("tours")))).toBeUndefined();
  // The hook before each test resets only `fetch`, so the browser would stay offline for the tests
  // that follow.
  line.mockRestore();
});

test("a cancelled request is told apart from a failed one", async () => {
  server.mockRejectedValue(new DOMException("Aborted", "AbortError"));
  // The mock pays no heed to the signal and rejects by itself. The signal must be aborted as well,
  // because that is how a caller's cancelling is told from the client's own deadline.
  const signal = AbortSignal.abort();
  expect(isAbortError(await failureOf(apiClient.get("tours", { signal })))).toBe(true);
  expect(isAbortError(await failureOf(apiFetch("/api/tours", { signal })))).toBe(true);
});

// An `Error` or a bare text that was thrown is shown as it is. A blank message says nothing, and a
// `TypeError` carries the browser's words.
test.each([
  [new Error("No seats"), "No seats"],
  ["No seats", "No seats"],
  [new Error(" "), "fallback"],
  [new TypeError("Failed to fetch"), "fallback"],
  [undefined, "fallback"],
])("the failure %o of no request reads %s", (failure, text) => {
  expect(formatError(failure, "fallback")).toBe(text);
});

describe("a streamed answer", () => {
  const streamOf = (...chunks: string[]) => {
    const body = new ReadableStream({
      start(stream) {
        for (const chunk of chunks) stream.enqueue(new TextEncoder().encode(chunk));
        stream.close();
      },
    });
    server.mockResolvedValue(new Response(body));
  };

  test("hands over the matching nodes with their paths", async () => {
    // The cut falls between a name and its value, so a node has to wait for the next chunk before
    // it is handed over.
    streamOf('{"data":{"users":{"ann":{"sold":', '2},"bo":{"sold":1}},"likes":[5]}}');
    const found = vi.fn();
    // A star stands for one step, be it a name or an index, and the index comes as a number.
    // Sharing one mock also proves that the nodes come in the order of the text.
    const whole = await openJsonStream("/api/report", { nodes: { "data.users.*": found, "data.likes.*": found } });
    expect(found.mock.calls).toEqual([
      [{ sold: 2 }, ["data", "users", "ann"]],
      [{ sold: 1 }, ["data", "users", "bo"]],
      [5, ["data", "likes", 0]],
    ]);
    expect(whole).toMatchObject({ data: { likes: [5] } });
  });

  // The list is still open when the stream closes. This must fail even though nobody asked for a
  // node, or half a report would pass for a whole one.
  test("fails when it is cut off", async () => {
    streamOf('{"data":[1,');
    await expect(openJsonStream("/api/report", { nodes: {} })).rejects.toThrow(/ended before/);
  });
});

test("a letter whose answer was lost is the same one when somebody sends it again, and afterwards a new one", async () => {
  const sent: (string | null)[] = [];
  // Offers a new key with each call, numbered by the calls before it, and notes the key that
  // really went out. Failures are swallowed, since only the keys matter here.
  const remind = async (path: string, answer: () => Response | Promise<Response>) => {
    server.mockImplementation(async () => answer());
    const key = `key ${sent.length}`;
    await apiClient.post(path, { text: "Tonight" }, { headers: requestKeyHeader(key), isLetter: true }).catch(() => {});
    sent.push(sentHeaders().get("Idempotency-Key"));
  };
  const lost = () => Promise.reject(new TypeError("Failed to fetch"));
  const answerOf = (status: number, code?: string) => () => Response.json({ code }, { status });
  await remind("events/1/remind", lost);
  await remind("events/2/remind", lost);
  for (const refusal of [answerOf(409, "request_in_progress"), answerOf(401), answerOf(503)])
    await remind("events/1/remind", refusal);
  await remind("events/1/remind", answerOf(200));
  await remind("events/1/remind", answerOf(200));
  // The first event keeps "key 0" through the lost answer, the 409, the 401 and the 503, up to the
  // 200 that settles it; the next letter then takes its own "key 6". The second event has a path
  // of its own and so keeps "key 1".
  expect(sent).toEqual(["key 0", "key 1", "key 0", "key 0", "key 0", "key 0", "key 6"]);
});

test("a write that mustn't happen twice has its first key in its header and in its body", async () => {
  const options = (key: string) => ({ headers: requestKeyHeader(key), isLetter: true, keyInBody: true });
  const sentKeys = () => [sentHeaders().get("Idempotency-Key"), JSON.parse(String(server.mock.lastCall?.[1].body))];
  server.mockRejectedValue(new TypeError("Failed to fetch"));
  await apiClient.post("passes/1/resend", undefined, options("first")).catch(() => {});
  answerWith({});
  await apiClient.post("passes/1/resend", undefined, options("second"));
  // The retry offered "second", yet the key of the lost attempt goes out in both places. With two
  // different keys the server couldn't tell the write was the same.
  expect(sentKeys()).toEqual(["first", { request_key: "first" }]);
  expect(sentHeaders().get("Content-Type")).toBe("application/json");

  await linkClient.post("links/a/take", { day: 1 }, { headers: requestKeyHeader("third") });
  expect(sentKeys()).toEqual(["third", { day: 1, request_key: "third" }]);
  // `linkClient` puts the key into the body without being asked, but a `request_key` that the
  // caller has set there stays. `apiClient` leaves the body alone unless `keyInBody` is set, as
  // the fifth key shows.
  await linkClient.post("links/a/take", { request_key: "own" }, { headers: requestKeyHeader("fourth") });
  expect(sentKeys()).toEqual(["fourth", { request_key: "own" }]);
  await apiClient.post("tours", { name: "A" }, { headers: requestKeyHeader("fifth") });
  expect(sentKeys()).toEqual(["fifth", { name: "A" }]);
  const form = new FormData();
  await linkClient.post("links/a/files", form, { headers: requestKeyHeader("sixth") });
  // The key is appended to the caller's own form, not to a copy, so the form can be read here
  // directly.
  expect([...form]).toEqual([["request_key", "sixth"]]);
});

test("a letter whose answer was lost goes out anew once what it tells of has changed, and not for its own version", async () => {
  server.mockRejectedValue(new TypeError("Failed to fetch"));
  const keys: (string | null)[] = [];
  // From the first round to the second only the version in the body changes, from the second to
  // the third only `tells`. The caller offers "one" each time, so a different third key has to
  // come from the client.
  for (const [expected_version, tells] of [
    [1, "17:30"],
    [2, "17:30"],
    [2, "17:45"],
  ]) {
    const options = { headers: requestKeyHeader("one"), isLetter: true, tells };
    await apiClient.post("shifts/summaries", { expected_version }, options).catch(() => {});
    keys.push(sentHeaders().get("Idempotency-Key"));
  }
  expect(keys[1]).toBe(keys[0]);
  expect(keys[2]).not.toBe(keys[0]);
});

import { beforeEach, expect, test, vi } from "vitest";
import { createStore, type AppStore } from "../store/store";
import { SET_SHARED_STATE } from "../store/shared-state";
import { FETCH_EVENT, FETCH_EVENTS_INCREMENTAL, PIN_EVENT, UPDATE_EVENT } from "./event-actions";
import { ADD_EVENT, SELECT_CURRENCY } from "./events-state";

const known = (id: string) => ({
  id,
  status: "published",
  displayName: `Event ${id}`,
  owner: { id: "1", displayName: "" },
});
const answerWith = (answer: (address: URL) => Response | Promise<Response>) =>
  vi.stubGlobal("fetch", async (path: string) => answer(new URL(path, "http://api.example")));

function pageOf(total: number, address: URL, attributes = (_id: number) => ({})) {
  const [offset = 0, limit = 0] = ["offset", "limit"].map((name) => Number(address.searchParams.get(name)));
  const ids = Array.from({ length: total }, (_, i) => i + 1).slice(offset, offset + limit);
  const data = ids.map((id) => ({ id, attributes: attributes(id) }));
  return Response.json({ data, meta: { pagination: { offset, limit, total } } });
}

let store: AppStore;
const listed = () => store.getState().events.events.map(({ id }) => id);
beforeEach(() => void (store = createStore()));

test("a full load drops what the server no longer lists, and keeps an event made meanwhile", async () => {
  store.dispatch(ADD_EVENT(known("gone")));
  answerWith((address) => {
    store.dispatch(ADD_EVENT(known("new")));
    return pageOf(600, address);
  });
  await store.dispatch(FETCH_EVENTS_INCREMENTAL());
  expect(listed()).toHaveLength(601);
  expect(listed()).not.toContain("gone");
  expect(store.getState().events).toMatchObject({ fullReady: true, isCache: false, total: 600 });
});

test("a load that breaks off says so and drops nothing", async () => {
  store.dispatch(ADD_EVENT(known("300")));
  answerWith((address) =>
    address.searchParams.get("offset") === "50" ? new Response(null, { status: 500 }) : pageOf(600, address),
  );
  await store.dispatch(FETCH_EVENTS_INCREMENTAL());
  expect(listed()).toContain("300");
  expect(store.getState().events).toMatchObject({ failed: true, fullReady: false });
});

test("a partner's domain lists only that partner's events", async () => {
  store.dispatch(SET_SHARED_STATE({ isVlDomain: true }));
  answerWith((address) => pageOf(3, address, (id) => (id === 2 ? { externalEventPartner: "velmora" } : {})));
  await store.dispatch(FETCH_EVENTS_INCREMENTAL());
  expect(listed()).toEqual(["2"]);
});

test("the slow answer for an event that the user has left does not become the selected one", async () => {
  let answerFirst = (_answer: Response) => {};
  const slow = new Promise<Response>((resolve) => (answerFirst = resolve));
  answerWith(({ pathname }) => (pathname.includes("/1/") ? slow : Response.json({ data: { id: 2 } })));
  const first = store.dispatch(FETCH_EVENT("1"));
  await store.dispatch(FETCH_EVENT("2"));
  answerFirst(Response.json({ data: { id: 1 } }));
  await first;
  expect(store.getState().events.selected?.id).toBe("2");
});

test("a save keeps the list's picture and the currency being looked at", async () => {
  const attributes = { currency: { currency: "GBP" }, additionalCurrencies: { EUR: {} } };
  answerWith(() => Response.json({ data: { id: 1, attributes } }));
  store.dispatch(ADD_EVENT({ ...known("1"), imageURL: "poster.png" }));
  await store.dispatch(FETCH_EVENT("1"));
  store.dispatch(SELECT_CURRENCY("EUR"));
  await store.dispatch(UPDATE_EVENT("1", {}));
  expect(store.getState().events).toMatchObject({
    events: [{ imageURL: "poster.png" }],
    selected: { selectedCurrency: "EUR" },
  });
});

test("a pin shows at once and is taken back when the server refuses", async () => {
  store.dispatch(ADD_EVENT(known("1")));
  answerWith(() => new Response(null, { status: 500 }));
  const pinning = store.dispatch(PIN_EVENT("1", false));
  expect(store.getState().events.events[0]?.pinned).toBe(true);
  await expect(pinning).rejects.toMatchObject({ response: { status: 500 } });
  expect(store.getState().events.events[0]?.pinned).toBe(false);
});

/*
 * Exercises the fields and hooks that several banking screens share, from what the user types or
 * the server answers to what is shown, submitted or requested. The form tests render pieces
 * through showPiece and act on them as a user would. The tests of exact answers replace the global
 * fetch through answerWith and inspect the resulting data or the requested address. The balance
 * test also fakes the clock, because it counts requests over several minutes.
 */
import { QueryClientProvider } from "@tanstack/react-query";
import { act, renderHook, screen, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { id, record } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { Form } from "@/kernel/form/Form";
import { TextField } from "@/kit/form/TextField";
import { showPiece } from "@/test/piece";
import { choose, fill, press } from "@/test/screen";
import { loadTexts } from "@/test/texts";
import { checkConsent } from "../../../local-api/banking/consents.ts";
import { AmountField, AmountWithCurrencyField } from "./AmountField";
import { formatBankingMoney } from "./amounts";
import { bankingKeys } from "../banking-keys";
import { bankingPagedQuery } from "../requests/banking-lists";
import { BankingEventField } from "../events/BankingEventField";
import { beneficiaryCurrency } from "../recipients/beneficiary";
import { ConsentChecklist } from "../opening/ConsentChecklist";
import { useFxQuote } from "./exchange";
import { RecipientField } from "../recipients/RecipientField";
import { useWalletBalance } from "./wallet";

const catalogues = ["banking"];
/**
 * Takes a function, not a body, and builds a new Response for each call, because a Response's body
 * can be read only once. The returned mock lets a test count the requests or read their addresses.
 */
const answerWith = (body: () => object) => {
  const fetch = vi.fn<(address: string | URL) => Promise<Response>>(async () => Response.json(body()));
  vi.stubGlobal("fetch", fetch);
  return fetch;
};

test("a payment's fields name what was saved, and keep the typed figure when the currency changes", async () => {
  const submit = vi.fn<(values: object) => Promise<void>>(async () => {});
  await showPiece(
    <Form initialValues={{ to: "ben_1", amount: "", currency: "GBP", eventId: "107" }} onSubmit={submit}>
      {({ set }) => (
        <>
          <RecipientField name="to" brandId="10" onPick={(picked) => set("currency", beneficiaryCurrency(picked))} />
          <AmountWithCurrencyField name="amount" required currencyField={{ name: "currency" }} />
          <BankingEventField name="eventId" brandId="10" />
          <button type="submit">Pay</button>
        </>
      )}
    </Form>,
    { catalogues },
  );
  // The form starts with saved ids only, so finding both names proves that they were looked up
  // before anything is edited.
  await screen.findByText("Quayside Properties Ltd");
  await screen.findByText("Harvest Supper");
  await fill({ Amount: "100.5" });
  // Picking this recipient runs onPick, which sets the currency to JPY while the amount stays
  // 100.5. That figure has decimals JPY can't hold, so the next press of Pay must show the error
  // below rather than round the amount or clear it.
  await choose("Recipient", /Maruyama Stage KK.*JPY •••• 1905/);
  await choose("Event", /The Velvet Foxes/);
  await press("Pay");
  await screen.findByText("Enter a whole amount above zero. JPY has no decimal places.");
  await fill({ Amount: "100" });
  await press("Pay");
  // Exactly one call also proves that the first press, with the invalid amount, submitted nothing.
  await waitFor(() => expect(submit).toHaveBeenCalledOnce());
  expect(submit.mock.lastCall![0]).toEqual({ to: "ben_7", amount: "100", currency: "JPY", eventId: "102" });
});

test("agreements that didn't load block the form, and another country's must be accepted anew", async () => {
  const submit = vi.fn<(values: { country: string; consent?: object }) => Promise<void>>(async () => {});
  const { user, world, failNext } = await showPiece(
    <Form initialValues={{ country: "" }} onSubmit={submit}>
      {({ values }) => (
        <>
          <TextField name="country" label="Country" />
          <ConsentChecklist brandId="17" purpose="account" countryCode={values.country} />
          <button type="submit">Open</button>
        </>
      )}
    </Form>,
    { catalogues },
  );
  // Waits until the boxes have loaded, then ticks them one after another, so each click works on
  // the form as the previous one left it.
  async function acceptAll() {
    for (const box of await screen.findAllByRole("checkbox")) await user.click(box);
  }
  // Must come before the country is filled in, since that is what triggers the load that is meant
  // to fail.
  failNext("consent-manifest");
  await fill({ Country: "US" });
  await screen.findByText(/We couldn't load the agreements/);
  await press("Open");
  await press("Try again");
  await acceptAll();

  await fill({ Country: "uk" });
  // Two unticked boxes mean that the ticks given for the first country were not carried over to
  // the second.
  await waitFor(() => expect(screen.getAllByRole("checkbox", { checked: false })).toHaveLength(2));
  await press("Open");
  await screen.findByText("Accept every required agreement to continue.");
  // Covers both earlier presses of Open: the one while the agreements had failed to load and the
  // one with boxes still unticked.
  expect(submit).not.toHaveBeenCalled();
  await acceptAll();
  await press("Open");
  await waitFor(() => expect(submit).toHaveBeenCalledOnce());
  // The local API's own check judges the submitted consent, so the form and the server rule can't
  // drift apart unnoticed. It is asked about GB although the user typed "uk", so the two must be
  // treated as one country.
  expect(() => checkConsent(world, "account", "GB", submit.mock.lastCall![0].consent)).not.toThrow();
});

test("a quote is never that of an earlier amount", async () => {
  function Quote({ amount }: { amount: string }) {
    const { quote } = useFxQuote("10", { sellCurrency: "GBP", buyCurrency: "EUR", side: "sell", amount });
    return <p>You get {formatBankingMoney(quote?.buy)}</p>;
  }
  await showPiece(
    <Form initialValues={{ amount: "1,000" }} onSubmit={async () => {}}>
      {({ values }) => (
        <>
          <AmountField name="amount" currency="GBP" />
          <Quote amount={values.amount} />
        </>
      )}
    </Form>,
    { catalogues },
  );
  await screen.findByText("You get €1,144.25");
  await fill({ Amount: "2000" });
  // Queried at once, without waiting: the old figure has to be gone as soon as the amount changes,
  // not when the new quote arrives. At the same rate, 1,000 gives 1,144.25 and 2000 gives
  // 2,288.50.
  expect(screen.queryByText("You get €1,144.25")).toBeNull();
  await screen.findByText("You get €2,288.50");
});

test("a rate's plain amounts are in the currencies that were asked for", async () => {
  // The sell side is a bare figure and so takes the requested GBP, 36.32 becoming 3632 minor
  // units. The buy side names its own currency, and that EUR wins over the requested USD.
  answerWith(() => ({ sell: "36.32", buy: { amount: "42.00", currency: "EUR" } }));
  const asked = { sellCurrency: "GBP", buyCurrency: "USD", side: "buy", amount: "42" } as const;
  const { result } = renderHook(() => useFxQuote("10", asked), {
    wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  });
  await waitFor(() => expect(result.current.quote?.sell).toEqual({ amount: 3632, currency: "GBP" }));
  expect(result.current.quote?.buy).toEqual({ amount: 4200, currency: "EUR" });
});

test("a balance that stays refreshing is asked for 12 times quickly, 12 times slowly, and no more", async () => {
  await loadTexts(catalogues);
  vi.useFakeTimers();
  // Registered as a hook so that real timers return even when an assertion fails.
  onTestFinished(() => void vi.useRealTimers());
  const fetch = answerWith(() => ({ refreshing: true, balance: [{ currency: "GBP", available_amount: "12.5" }] }));
  const { result } = renderHook(() => useWalletBalance("10"), {
    wrapper: ({ children }) => <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>,
  });
  async function after(seconds: number) {
    // Half-second steps, each inside act, let React render and the hook set its next timer before
    // the clock moves on; one big jump could skip that.
    for (let halves = 0; halves < seconds * 2; halves += 1) await act(() => vi.advanceTimersByTimeAsync(500));
    return { asked: fetch.mock.calls.length, ...result.current };
  }
  // The calls add up, as do the seconds: 53, then 73, then 523. The twelfth quick request falls
  // between the first two checks, after which the hook reports a timeout and no longer refreshing,
  // though the server still says it is.
  expect(await after(53)).toMatchObject({ asked: 11, refreshing: true, timedOut: false });
  expect(await after(20)).toMatchObject({ asked: 12, refreshing: false, timedOut: true });
  expect(await after(450)).toMatchObject({ asked: 24, balanceData: { balance: [{ available: { amount: 1250 } }] } });
  // A manual refresh starts the quick round again: its own request and one more within seven
  // seconds take the count from 24 to 26.
  void result.current.refresh();
  expect(await after(7)).toMatchObject({ asked: 26, refreshing: true, timedOut: false });
});

// Each row gives the paging style, the expected query, the answer and the part of the page that
// matters. With a total of 3 and one row a page, page 2 leaves more to fetch. An empty answer
// means no rows and no further page. Counting from zero, the second page is 1, and a total of 0
// beside an actual row is dropped as unknown. A null cursor ends the list.
test.each([
  ["page", "page=2", { items: [{ id: 1 }], pagination: { total: 3 } }, { total: 3, hasMore: true }],
  ["page", "page=2", {}, { rows: [], hasMore: false }],
  ["pageFromZero", "page=1", { items: [{ id: 1 }], has_more: true, total_count: 0 }, { total: null, hasMore: true }],
  ["pageAfter", "page_after=a", { items: [], has_more: true, page_after: "b" }, { nextCursor: "b", hasMore: true }],
  ["pageToken", "page_token=a&page_after=a", { items: [], hasMore: true, nextPageToken: "b" }, { nextCursor: "b" }],
  ["cursor", "cursor=a", { items: [{ id: 1 }], pagination: { next_cursor: null } }, { hasMore: false }],
] as const)("the second page of a list paged by %s is asked for with %s", async (paging, asked, body, page) => {
  const fetch = answerWith(() => body);
  const query = bankingPagedQuery({ key: bankingKeys.home("10"), path: "things", of: record({ id }), paging });
  const request = { page: 2, pageSize: 1, cursor: "a", search: "" };
  expect(await query.fetchPage(request, new AbortController().signal)).toMatchObject(page);
  expect(String(fetch.mock.lastCall![0])).toContain(`brand/10/banking/things?${asked}&limit=1`);
});

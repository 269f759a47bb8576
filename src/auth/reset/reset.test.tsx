/*
 * Tests the password reset from the server's answers to what the person sees. Only fetch is
 * replaced, so the store, the actions and the pages run as they are. One part checks how
 * RESTORE_PASSWORD reads differently shaped answers, and the other follows a partner's link to its
 * end, good or spent.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { I18nextProvider } from "react-i18next";
import { Provider } from "react-redux";
import { MemoryRouter, Route, Routes } from "react-router";
import { afterEach, describe, expect, test, vi } from "vitest";
import { SET_SHARED_STATE } from "@/kernel/store/shared-state";
import { createStore } from "@/kernel/store/store";
import { loadTexts } from "@/test/texts";
import { resetLinkQuery } from "../handoff/link-tokens";
import { PartnerSignIn } from "../sign-in/PartnerSignIn";
import { RESTORE_PASSWORD } from "./reset-actions";
import { ResetPasswordPage } from "./ResetPasswordPage";

/**
 * The tests find fields and buttons by their wording, so the real texts must be loaded before
 * anything renders.
 */
const texts = await loadTexts(["auth"]);
// Without this a later test could still draw on the answers of an earlier one.
afterEach(() => void vi.unstubAllGlobals());

/** The server gives these answers in turn; what it was sent is kept. */
function openPartnerLink(...answers: Response[]): unknown[] {
  // The caller receives this same array, so requests made after the function has returned show up
  // in it too.
  const sent: unknown[] = [];
  vi.stubGlobal("fetch", async (_: string, { body }: { body: string }) => {
    // Each request uses up one answer, so the answers have to be listed in the order of the
    // requests.
    sent.push(JSON.parse(body).data.attributes);
    return answers.shift();
  });
  const store = createStore();
  store.dispatch(SET_SHARED_STATE({ isVlDomain: true }));
  // Has to come before render, because the page reads the query at its first render and not again.
  resetLinkQuery.keep("?token=abc");
  render(
    <I18nextProvider i18n={texts}>
      <Provider store={store}>
        <MemoryRouter>
          <Routes>
            <Route index element={<ResetPasswordPage />} />
            <Route path="/signin" element={<PartnerSignIn />} />
          </Routes>
        </MemoryRouter>
      </Provider>
    </I18nextProvider>,
  );
  return sent;
}

// The rows are an empty answer, a bare message and a wrapped refusal. A missing success counts as
// true, and a missing message becomes an empty text.
test.each<[BodyInit | null, object]>([
  [null, { success: true, message: "" }],
  ['{"message":"Sent"}', { success: true, message: "Sent" }],
  ['{"data":{"success":false,"message":"No such account"}}', { success: false, message: "No such account" }],
])("a request for a link that is answered with %s is told as what it was", async (body, answer) => {
  const headers = { "content-type": "application/json" };
  // A response with status 204 may not have a body, so that status goes with the null row alone.
  vi.stubGlobal("fetch", async () => new Response(body, { status: body ? 200 : 204, headers }));
  expect(await RESTORE_PASSWORD("a@b.example")).toEqual(answer);
});

const done = (message: string) => Response.json({ success: true, message });

describe("a partner's reset page", { timeout: 30_000 }, () => {
  test("lets the server judge the passwords, and its sign-in tells of the change", async () => {
    const refusal = Response.json({ message: "They differ" }, { status: 422 });
    // The three answers serve the check of the link, the first submission and the second.
    const sent = openPartnerLink(done("Valid"), refusal, done("Your password is changed."));
    await userEvent.type(await screen.findByLabelText("Password"), "ab");
    // The passwords ab and a are short and unequal, yet this form sends them, so the refusal on
    // screen is the server's.
    await userEvent.type(screen.getByLabelText(/^Confirm/), "a{Enter}");
    await screen.findByText("They differ");
    // Typing adds to the a already in the field, which makes it ab.
    await userEvent.type(screen.getByLabelText(/^Confirm/), "b{Enter}");
    await screen.findByRole("button", { name: "LOGIN" });
    screen.getByText("Your password is changed.");
    expect(sent.at(-1)).toEqual({ password: "ab", repeatPassword: "ab", token: "abc" });
    expect(resetLinkQuery.read()).toBe("");
  });

  test("leads from a spent link straight to the request for a new one", async () => {
    // The page treats 410 as final, so it offers a link to the sign-in instead of another try.
    openPartnerLink(Response.json({}, { status: 410 }));
    await screen.findByText(/no longer valid/);
    await userEvent.click(screen.getByRole("link"));
    expect(await screen.findByRole("heading", { name: "Password Reset" })).toBeDefined();
  });
});

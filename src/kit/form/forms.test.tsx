/*
 * Runs form fields, the guard against leaving and the bot check in a rendered page, much as a user
 * meets them. `renderForm` puts the given fields into a real Formik form and returns the submit
 * spy; `renderGuardedPage` marks the page as edited and returns the router that the test then
 * steers. The edited marks live in a module variable and outlast a test, so the guard's helper
 * sets them anew each time.
 */
import { act, fireEvent, render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { Field, Form, Formik } from "formik";
import { createRef, type ReactNode } from "react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { afterEach, expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import type { ChallengeSettings } from "../inputs/bot-check-script";
import { BotCheckWidget, type BotCheckHandle } from "../inputs/BotCheckWidget";
import { CurrencyField } from "../classic/fields/CurrencyField";
import { CustomToggleField } from "../classic/fields/CustomToggleField";
import { SelectField } from "../classic/fields/SelectField";
import { SimpleField } from "../classic/fields/SimpleField";
import { RouteLeavingGuard } from "../dialogs/RouteLeavingGuard";
import { FormControl } from "./FormControl";
import { ScrollToFirstError } from "./ScrollToFirstError";
import { form_helper_isEditted, form_helper_set } from "./edited-fields";

// The texts have to be loaded before the first render, since tests find buttons by their words,
// such as "Stay" and "Leave".
await loadTexts();
afterEach(() => {
  vi.restoreAllMocks();
  // The bot check test sets this global by plain assignment, which `restoreAllMocks` doesn't undo.
  delete window.turnstile;
});

function renderForm<Values extends object>(values: Values, fields: ReactNode, validate?: (values: Values) => object) {
  // The unused parameter gives the spy its type, so that the first argument of a call is known to
  // be the form's values.
  const onSubmit = vi.fn(async (_: Values) => {});
  render(
    <Formik initialValues={values} validate={validate} onSubmit={onSubmit}>
      <Form>
        {fields}
        <button type="submit">Save</button>
        <button type="reset">Reset</button>
      </Form>
    </Formik>,
  );
  return onSubmit;
}

test("each failed submit shows its errors and scrolls once to the first; a good one doesn't", async () => {
  const scroll = vi.spyOn(Element.prototype, "scrollIntoView");
  const onSubmit = renderForm(
    { acts: ["Opener", ""] },
    <>
      <ScrollToFirstError />
      <Field name="acts.0" component={SimpleField} />
      <Field name="acts.1" label="Second" component={SimpleField} />
    </>,
    ({ acts }) => (acts[1] ? {} : { acts: [undefined, "Required"] }),
  );
  const second = screen.getByLabelText("Second");
  // Nothing is typed between the two clicks, so the errors are the same both times: the second
  // scroll must come from the submit itself, not from a change of the errors.
  for (const times of [1, 2]) {
    await userEvent.click(screen.getByText("Save"));
    await waitFor(() => expect(scroll).toHaveBeenCalledTimes(times));
  }
  screen.getByText("Required");
  await userEvent.type(second, "Band{Enter}");
  await waitFor(() => expect(onSubmit).toHaveBeenCalled());
  // The contexts are the elements that `scrollIntoView` was called on. `acts.0` has no error, so
  // both failed submits go to `acts.1`, and the valid third one adds no entry.
  expect(scroll.mock.contexts).toEqual([second, second]);
});

test("a message is read out where somebody types, and not those of all other fields", () => {
  const fields = (error?: string) =>
    ["Name", "Town"].map((label) => (
      <FormControl key={label} error={error}>
        <input aria-label={label} />
      </FormControl>
    ));
  const { rerender } = render(fields());
  // Takes, for each message in page order, the `aria-live` of the nearest element around it that
  // has one.
  const said = () => screen.getAllByText(/\w/).map((text) => text.closest("[aria-live]")?.getAttribute("aria-live"));
  rerender(fields("Required"));
  // Both messages appear at once while neither input has the focus, so neither may be announced.
  expect(said()).toEqual(["off", "off"]);
  screen.getByLabelText("Town").focus();
  rerender(fields("Too short"));
  expect(said()).toEqual(["off", "polite"]);
});

test("bound fields save what they show, and follow a reset", async () => {
  const onSubmit = renderForm(
    { code: "", price: "5", size: 3, isPublic: "yes" },
    <>
      <Field name="code" label="Code" component={SimpleField} normalizer={(text: string) => Number(text)} />
      <Field
        name="price"
        label="Price"
        component={CurrencyField}
        onBlurNormalizer={(text: string) => Number(text).toFixed(2)}
      />
      <Field name="size" label="Size" component={SelectField} options={[{ value: "3", label: "Large" }]} />
      <Field name="isPublic" label="Public" component={CustomToggleField} />
    </>,
  );
  // The form holds the number 3 and the option the text "3". They must match all the same, and the
  // save below must still give the number.
  expect(screen.getByLabelText("Size").textContent).toBe("Large");
  const price = screen.getByLabelText<HTMLInputElement>("Price");
  await userEvent.type(screen.getByLabelText("Code"), "42");
  await userEvent.clear(price);
  // `toFixed(2)` makes "7.13" of this once the field is left, which the click on the next control
  // brings about.
  await userEvent.type(price, "7.129");
  await userEvent.click(screen.getByLabelText("Public"));
  await userEvent.click(screen.getByText("Save"));
  // The switch starts from the text "yes" and saves false after one press, so that text has to
  // count as on.
  await waitFor(() =>
    expect(onSubmit.mock.lastCall?.[0]).toEqual({ code: 42, price: "7.13", size: 3, isPublic: false }),
  );
  await userEvent.click(screen.getByText("Reset"));
  // The initial "5" comes back as "5.00": a value set from outside is formatted too, not just a
  // typed one.
  expect(price.value).toBe("5.00");
});

function renderGuardedPage() {
  form_helper_set({ name: "name" });
  // True lets a move pass: one that stays on "/", or any while nothing is edited.
  const guard = <RouteLeavingGuard routerWillLeave={({ pathname }) => pathname === "/" || !form_helper_isEditted()} />;
  const router = createMemoryRouter([
    { path: "/", element: guard },
    { path: "*", element: null },
  ]);
  render(<RouterProvider router={router} />);
  return router;
}

test("leaving unsaved edits asks first, and then goes to the whole address", async () => {
  const holdsUnsavedInput = vi.fn();
  vi.stubGlobal("desktop", { holdsUnsavedInput });
  const router = renderGuardedPage();
  // `desktop` must follow the marks as they change, before anybody tries to leave: null without
  // edits, the words of the question with them.
  act(() => form_helper_set({}));
  expect(holdsUnsavedInput).toHaveBeenLastCalledWith(null);
  act(() => form_helper_set({ name: "name" }));
  expect(holdsUnsavedInput).toHaveBeenLastCalledWith(expect.objectContaining({ stay: "Stay" }));
  await act(() => router.navigate("/orders?page=2"));
  await userEvent.click(screen.getByRole("button", { name: "Stay" }));
  expect(router.state.location.pathname).toBe("/");
  await act(() => router.navigate("/orders?page=2"));
  await userEvent.click(screen.getByRole("button", { name: "Leave" }));
  // The query has to survive the wait for the answer, not only the path.
  expect(router.state.location).toMatchObject({ pathname: "/orders", search: "?page=2" });
  expect(form_helper_isEditted()).toBe(false);
  expect(holdsUnsavedInput).toHaveBeenLastCalledWith(null);
});

// Both rows start with an unsaved edit, and the callback returns false for either path. So the
// guard itself must let them pass, the first for its path and the second for its state.
test.each([
  ["/signin", undefined],
  ["/orders", { confirmedNavigation: true }],
])("leaving for %s with the state %j never asks", async (path, state) => {
  const router = renderGuardedPage();
  await act(() => router.navigate(path, { state }));
  expect(router.state.location.pathname).toBe(path);
});

test("bot checks share one script, try again after a failure, and hand over their tokens", async () => {
  const scripts: Node[] = [];
  // Bound before the spy takes its place; calling `document.head.appendChild` inside the mock
  // would run the mock again without end.
  const append = document.head.appendChild.bind(document.head);
  // As plain text the script stands in the page without being fetched.
  vi.spyOn(document.head, "appendChild").mockImplementation((script) => {
    scripts.push(script);
    return append(Object.assign(script, { type: "text/plain" }));
  });
  const onToken = vi.fn();
  // Of the three widgets, this one has no site key. One script is expected for all, and after its
  // failure two nulls, as many as there are widgets with a key.
  render(<BotCheckWidget script="/check.js" onToken={onToken} />);
  render(<BotCheckWidget siteKey="key" script="/check.js" onToken={onToken} />);
  render(<BotCheckWidget siteKey="key" script="/check.js" onToken={onToken} />);
  expect(scripts).toHaveLength(1);
  await act(async () => fireEvent.error(scripts[0]!));
  expect(onToken.mock.calls).toEqual([[null], [null]]);

  const handle = createRef<BotCheckHandle>();
  const { unmount } = render(<BotCheckWidget ref={handle} siteKey="key" script="/check.js" onToken={onToken} />);
  // The comma expression hands over the token during the render call, then returns the widget id
  // that `reset` and `remove` must be given later.
  const pass = (_: HTMLElement, { callback }: ChallengeSettings) => (callback("token"), "widget");
  window.turnstile = { render: pass, reset: vi.fn(), remove: vi.fn() };
  // There is a second script only if the widget mounted after the failure asked for a new one
  // instead of waiting on the failed one.
  await act(async () => fireEvent.load(scripts[1]!));
  handle.current?.reset();
  unmount();
  // The first two calls are the failure's nulls. After them come one token and a single null,
  // though the widget is both reset and unmounted.
  expect(onToken.mock.calls.slice(2)).toEqual([["token"], [null]]);
  expect(window.turnstile.reset).toHaveBeenCalledWith("widget");
  expect(window.turnstile.remove).toHaveBeenCalledWith("widget");
});

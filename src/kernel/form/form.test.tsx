/*
 * Drives real forms, dialogs and writes against a small notes server that takes the place of
 * fetch, and checks the merge rules by calling them directly. Most rendered cases queue a fault,
 * type and submit through the helpers, and then compare the screen, the toasts and the server's
 * rows. The rows, the faults, the write count and the store are module variables that are set anew
 * before each test. The query client, sessionStorage and the toasts outlive a test, so they are
 * emptied after it. A fault has to be queued before the submit that is to meet it.
 */
import { QueryClientProvider, QueryObserver, skipToken, useQuery } from "@tanstack/react-query";
import { act, fireEvent, render, renderHook, screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useLayoutEffect, useRef, useState, type ReactNode } from "react";
import { Provider } from "react-redux";
import { createMemoryRouter, Link, RouterProvider } from "react-router";
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { DateField, NumberField, PhoneField, ToggleField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { LoadState } from "@/kit/status/LoadState";
import { loadTexts } from "@/test/texts";
import { testUser } from "@/test/users";
import { apiClient } from "../api/api-client";
import { number, optional, record, text, type Infer } from "../api/record";
import { DEADLINE_MS } from "../api/early-answers";
import { awaitOwnChange, noteChange } from "../cache/freshness";
import { queryClient } from "../cache/query-client";
import { FETCH_SESSION_FAIL, FETCH_SESSION_SUCCESS } from "../session/session-actions";
import { createStore } from "../store/store";
import { ConflictChoice } from "./ConflictChoice";
import { claimFailure } from "./untold-failures";
import { useConflict } from "./useConflict";
import type { FormOptions } from "./useFormState";
import { Form, SubmitButton } from "./Form";
import { isContested, layOver, withEdits } from "./form-values";
import { FigureInput, FigureTextField } from "./FigureInput";
import { FormDialog } from "./FormDialog";
import { MoneyField } from "./MoneyField";
import { ReasonDialog } from "./ReasonDialog";
import { SaveBar } from "./SaveBar";
import { useWrite, type Attempt, type WriteOptions } from "./useWrite";

// The module waits here, so no test is registered until this has settled.
await loadTexts();
/**
 * Without a delay, user-event doesn't wait on a timer between its steps. The one instance serves
 * the whole file, and keyboard input goes to whatever has the focus at that moment.
 */
const user = userEvent.setup({ delay: null });

const Note = record({ id: optional(text), title: text, body: text, version: number });
/**
 * The intersection makes title, body and version compulsory again and leaves the id optional,
 * because a note that is being created has none yet.
 */
type Note = Partial<Infer<typeof Note>> & { title: string; body: string; version: number };

/** What happens to a write on its way; `carryOut` is the server doing it. */
type Fault = (carryOut: () => Response, request: RequestInit) => Response | Promise<Response>;

/**
 * The server's rows. Answers are serialised from them, so a page that has read the list holds a
 * copy: changing a row here plays a colleague's save, which the page learns of only from another
 * read or from a 409.
 */
let notes: Note[];
/**
 * Each write takes one fault from the front. With none left, writes go through normally, so one
 * queued fault means that the first attempt fails and the second succeeds. Reads take none.
 */
let faults: Fault[];
/**
 * Counts each write request that reaches the stub, also those that a fault then drops or refuses.
 * It tells a repeated request from a repeated effect, which shows in the rows instead.
 */
let writes: number;
/** What the lists wait for on a slow line. */
let lists: Promise<void> | undefined;
let store: ReturnType<typeof createStore>;

/**
 * Each call starts with an empty set of idempotency keys, so a key that was used in one test can't
 * swallow a creation in the next.
 */
function serve(): void {
  const done = new Set<string | null>();
  vi.stubGlobal("fetch", async (_: string, request: RequestInit) => {
    // The rows are serialised when the held promise resolves, not when the request came in. A read
    // that was under way before a save can therefore still bring that save.
    if (request.method === "GET") return lists ? lists.then(() => Response.json(notes)) : Response.json(notes);
    writes++;
    function carryOut() {
      const key = new Headers(request.headers).get("Idempotency-Key");
      const note: Note = JSON.parse(String(request.body));
      const current = notes.find(({ id }) => id === note.id);
      // The version is compared before the key is looked at. An edit that is sent again after it
      // went through gets a 409, key or no key: the row has moved from version 1 to 2 while the
      // request still says 1. Only creations are recognised by their key. A note without an id
      // matches no row and passes on to the creation below.
      if (current && current.version !== note.version)
        return Response.json({ error: "version_conflict", item: current }, { status: 409 });
      // The version goes up by one with each edit that is accepted, which is how tests count the
      // edits: a note that starts at 1 and ends at 3 was saved twice.
      if (current) Object.assign(current, note, { version: note.version + 1 });
      else if (!done.has(key)) notes.push({ ...note, id: String(notes.length + 1) });
      done.add(key);
      return Response.json({});
    }
    // A fault is handed the normal handling as a function, so it decides whether the server does
    // the work before things go wrong. That is the difference between a request that got lost and
    // an answer that got lost.
    return (faults.shift() ?? carryOut)(carryOut, request);
  });
}

/**
 * Also called in the middle of tests, after the session has been made to fail, to play the same
 * user signing in again.
 */
const signIn = () => store.dispatch(FETCH_SESSION_SUCCESS({ data: testUser() }));

beforeEach(() => {
  // The store has to be replaced before the sign-in below, which dispatches to whatever this
  // variable holds at that moment.
  [notes, faults, writes, store] = [[{ id: "1", title: "Doors", body: "At seven", version: 1 }], [], 0, createStore()];
  lists = undefined;
  signIn();
  serve();
});

afterEach(() => {
  // Real timers come back first, also where a test failed halfway with fake ones, so the next
  // test's waiting isn't stuck on a clock that nobody advances.
  vi.useRealTimers();
  queryClient.clear();
  sessionStorage.clear();
  for (const { id } of shownToasts()) closeToast(id);
});

function show(page: ReactNode) {
  const routes = [
    { path: "/", element: page },
    { path: "/away", element: "Elsewhere" },
  ];
  // A memory router starts at the last of its entries. The page under test thus has "/away" behind
  // it in the history, and going back by one has somewhere to lead.
  const router = createMemoryRouter(routes, { initialEntries: ["/away", "/"] });
  const shown = render(
    <Provider store={store}>
      <QueryClientProvider client={queryClient}>
        <RouterProvider router={router} />
      </QueryClientProvider>
    </Provider>,
  );
  // Going back runs inside act, so that a blocker's question is rendered by the time the caller
  // looks for it.
  return { ...shown, goBack: () => act(() => router.navigate(-1)) };
}

/**
 * The list's key begins with the event that the write names as the one to refresh, so a save leads
 * to another read of this list. The options are spread last and can replace the defaults, as the
 * tests with their own failure words or a confirmation do.
 */
function useNotes(options?: Partial<WriteOptions<Note, unknown>>) {
  const list = useQuery({
    queryKey: ["event", "7", "notes"],
    queryFn: async () => (await apiClient.get<Note[]>("notes")).data,
  });
  const save = useWrite({
    // The attempt travels with the request. The server above reads an Idempotency-Key header, so a
    // write that dropped this argument could create a note twice when it is repeated.
    write: (note: Note, attempt) => apiClient.post("notes", note, attempt),
    refreshes: { eventId: "7" },
    success: "Note saved",
    ...options,
  });
  return { list: list.data, save };
}

/**
 * It has no id, so the server treats it as a new note and doesn't compare its version with
 * anything.
 */
const BLANK: Note = { title: "", body: "", version: 0 };
const fields = (
  <>
    <TextField name="title" label="Title" required />
    <TextField name="body" label="Body" />
  </>
);

/**
 * The extra values are merged into the blank ones, which is how a test puts a file into the form.
 * The list is printed beside the dialog so that a test can compare what the page shows with what
 * the form says.
 */
function NewNote(more: object) {
  const { list, save } = useNotes();
  const [isOpen, setIsOpen] = useState(true);
  // After a lost answer the list already holds the title that the user is about to send again, and
  // this check would then call it taken. The repeat still has to go through, which the case "a
  // lost answer" below relies on.
  const isTaken = (title: string) => list?.some((note) => note.title === title);
  return (
    <>
      <p data-testid="list">{list?.map((note) => note.title).join()}</p>
      <FormDialog
        isOpen={isOpen}
        title="New"
        initialValues={{ ...BLANK, ...more }}
        validate={({ title }) => (isTaken(title) ? { title: "Taken" } : undefined)}
        onSubmit={save}
        onClose={() => setIsOpen(false)}
      >
        {fields}
      </FormDialog>
    </>
  );
}

/**
 * The optional onSubmit is a spy: it gets the same note and submission, but the array's first
 * element is what the form receives, so the form waits for the write and not for the spy. Leaving
 * out valuesOf tests a form that is given no way to read the copy in a conflict answer.
 */
function EditNote({ valuesOf, onSubmit }: Partial<Pick<FormOptions<Note>, "valuesOf" | "onSubmit">>) {
  const { list, save } = useNotes();
  // The form takes its starting values from the first note, so nothing is drawn until the list has
  // been read.
  if (!list) return null;
  return (
    <Form
      initialValues={list[0]!}
      valuesOf={valuesOf}
      onSubmit={(note, submission) => [save(note), onSubmit?.(note, submission)][0]}
    >
      <Link to="/away">Away</Link>
      {fields}
      <SaveBar />
    </Form>
  );
}

const input = (label: string) => screen.getByLabelText<HTMLInputElement>(label);
/**
 * Sets the whole value with a single change event instead of key by key, so what was there before
 * is replaced. It waits for the field to appear, since some forms hold their fields back at first.
 * The async act lets promises that the change sets off settle before the test goes on.
 */
const type = async (label: string, value: string) => {
  const field = await screen.findByLabelText(label);
  await act(async () => void fireEvent.change(field, { target: { value } }));
};
/**
 * Dispatches the submit event on the first form in the document and clicks no button. Whatever a
 * button does with its clicks is therefore not involved; the tests on double clicks use the button
 * itself.
 */
const submit = () => act(async () => void fireEvent.submit(document.querySelector("form")!));
const press = async (name: string) => user.click(await screen.findByRole("button", { name }));
const toasts = () => shownToasts().map(({ message }) => message);
const closed = () => waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
const alertText = async () => (await screen.findByRole("alert")).textContent;
/**
 * Builds a new Response on each call, because a body can be read only once. It never calls
 * carryOut, so a refused write leaves the rows as they were.
 */
const refusal = (status: number, body: object) => () => Response.json(body, { status });

/**
 * A TypeError is what fetch rejects with when the network fails. The server hasn't done anything
 * here, but the page can't know that.
 */
const dropped = () => Promise.reject(new TypeError("Failed to fetch"));
/**
 * A Response is truthy, so the rejection follows once the note has been stored. To the page this
 * looks exactly like a dropped request; only the rows tell the two apart.
 */
const answerLost: Fault = (carryOut) => carryOut() && dropped();
/**
 * Settles only when the request's own signal is aborted, and then with the signal's reason.
 * Without a deadline on the caller's side it would hang for ever.
 */
const noAnswer: Fault = (_, { signal }) =>
  new Promise((_resolve, reject) => signal?.addEventListener("abort", () => reject(signal.reason)));
/**
 * Such a page answers any request with a 200 and HTML, so the status alone can't count as proof
 * that a note was saved.
 */
const portal = () => new Response("<!doctype html><h1>Hotel Wi-Fi</h1>", { headers: { "Content-Type": "text/html" } });

describe("a write from a dialog", () => {
  // Each row gives the fault, the words the alert must show, and the titles on the page
  // afterwards. Only the lost answer lists "Bar" already after the failure, since it is the one
  // fault here that lets the server do its work first.
  test.each<[string, Fault, RegExp, string]>([
    ["a 500", refusal(500, { message: "TypeError at row 3" }), /^Something isn't quite right/, "Doors"],
    ["a dropped request", dropped, /may have been saved/, "Doors"],
    ["a lost answer", answerLost, /may have been saved/, "Doors,Bar"],
    ["a web page with the status 200", portal, /may have been saved/, "Doors"],
    ["no answer", noAnswer, /may have been saved/, "Doors"],
    ["a 401", refusal(401, { message: "Unauthorized" }), /^Your session has ended/, "Doors"],
    ["a 403 with a code", refusal(403, { error: "not_allowed" }), /don't have permission/, "Doors"],
    ["a 409 in words", refusal(409, { error: "That note exists" }), /^That note exists$/, "Doors"],
    ["a refused field that isn't shown", refusal(422, { errors: { eventId: "Archived" } }), /^Archived$/, "Doors"],
  ])("after %s nothing is lost, doubled or shown as saved", async (_case, fault, words, listed) => {
    faults.push(fault);
    show(<NewNote />);
    await type("Title", "Bar");
    // Only the two timeout functions are faked, and only once the field has been filled. Real ones
    // return before the alert is waited for, because the waiting helpers poll by timers
    // themselves.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    await submit();
    // One second past the deadline is enough for the request that gets no answer to be given up.
    // The other faults don't need the time but take the same path.
    await act(() => vi.advanceTimersByTimeAsync(DEADLINE_MS + 1000));
    vi.useRealTimers();

    expect(await alertText()).toMatch(words);
    await waitFor(() => expect(screen.getByTestId("list").textContent).toBe(listed));
    expect([input("Title").value, toasts()]).toEqual(["Bar", []]);

    // The fault is used up, so this attempt reaches the server. In each case the list must end
    // with exactly one "Bar": after a lost answer the server knows the key and adds nothing, and
    // otherwise this is the first time it stores the note.
    await submit();
    await closed();
    expect([screen.getByTestId("list").textContent, toasts()]).toEqual(["Doors,Bar", ["Note saved"]]);
  });

  test("a double click sends once", async () => {
    show(<NewNote />);
    await type("Title", "Bar");
    const form = document.querySelector("form")!;
    // Nothing is awaited between the two events, so the second arrives before the first request
    // can have been answered.
    await act(async () => [fireEvent.submit(form), fireEvent.submit(form)]);
    await closed();
    expect(writes).toBe(1);
  });

  test("input outlives an expired sign-in", async () => {
    const page = show(<NewNote />);
    await type("Title", "Bar");
    // The session fails while the form is still mounted, and only then does the page go away.
    // "Bar" was never sent, so when it shows up in the second form it can only come from what was
    // kept on this side.
    act(() => void store.dispatch(FETCH_SESSION_FAIL()));
    page.unmount();
    signIn();
    show(<NewNote />);
    await waitFor(() => expect(input("Title").value).toBe("Bar"));
  });

  test("the first error has the focus, and what the server said of a field stays until that field changes", async () => {
    // The first submit doesn't use this answer up: the empty title is stopped before anything is
    // sent, hence no writes. The second submit meets it. The key "Title" differs in case from the
    // field's name, and the messages are lists, yet both have to end up at their fields.
    faults.push(refusal(422, { errors: { Title: ["Taken"], body: ["Too short"] } }));
    show(<NewNote />);
    await submit();
    await screen.findByText("Required");
    expect([document.activeElement, writes]).toEqual([input("Title"), 0]);

    await type("Title", "Stage");
    await submit();
    await screen.findByText("Taken");
    // A new title answers what was said about the title and nothing else, so "Taken" goes while
    // "Too short" stays at the body.
    await type("Title", "Bar");
    expect([screen.queryByText("Taken"), screen.queryByRole("alert")]).toEqual([null, null]);
    screen.getByText("Too short");
  });

  test("closing asks first, with the focus on Stay", async () => {
    show(<NewNote />);
    await type("Title", "Bar");
    await press("Cancel");
    expect(document.activeElement?.textContent).toBe("Stay");
    await press("Leave");
    await closed();
  });

  test.each([
    ["stays while it sends", {}, ["No room"], []],
    [
      "that sends a file may go unasked, and a toast tells the outcome",
      { files: [new File([], "a.pdf")] },
      [],
      ["No room"],
    ],
  ])("a dialog %s", async (_, files, said, told) => {
    // Replaced by the real function once the request has arrived, which lets the test press Escape
    // while the save is still under way.
    let fail = () => {};
    faults.push(() => new Promise((resolve) => (fail = () => resolve(refusal(400, { message: "No room" })()))));
    show(<NewNote {...files} />);
    await type("Title", "Bar");
    await submit();
    await user.keyboard("{Escape}");
    fail();
    await waitFor(() =>
      expect([screen.queryAllByRole("alert").map((each) => each.textContent), toasts()]).toEqual([said, told]),
    );
    // The two outcomes exclude each other: one message in the dialog means one dialog left, and no
    // message means none, with the toast telling the failure instead.
    expect(screen.queryAllByRole("dialog")).toHaveLength(said.length);
  });

  test("the browser's Back asks before it throws input away", async () => {
    const { goBack } = show(<NewNote />);
    await type("Title", "Bar");
    await goBack();
    await press("Stay");
    expect(input("Title").value).toBe("Bar");
    // Staying once must not use up the question. The second attempt to go back is asked about
    // again, and only Leave lets it through.
    await goBack();
    await press("Leave");
    await screen.findByText("Elsewhere");
  });
});

describe("a form on a page", () => {
  // Changes the row directly, so it isn't counted as a write and the page isn't told. From here
  // on, an edit that began at version 1 is out of date.
  const theirSave = () => Object.assign(notes[0]!, { body: "At eight", version: 2 });
  // Rests on the save bar's words, so it proves something only on a page that has a bar and after
  // a change has been made.
  const savedAll = () => waitFor(() => expect(screen.queryByText("Unsaved changes")).toBeNull());

  test("shows its bar once something has changed, asks before leaving, and saves twice in a row", async () => {
    show(<EditNote />);
    await type("Title", "Gates");
    await user.click(screen.getByText("Away"));
    await press("Stay");
    await submit();
    await savedAll();
    // The second edit has to rest on version 2, which the first save produced. Were the form still
    // at version 1, the server would answer 409 instead of reaching version 3.
    await type("Title", "Bar");
    await submit();
    await savedAll();
    expect(notes).toMatchObject([{ title: "Bar", version: 3 }]);
    await user.click(screen.getByText("Away"));
    await screen.findByText("Elsewhere");
  });

  test.each([undefined, (copy: unknown) => copy as Note])(
    "a conflict offers to keep one's changes, also when their save was read meanwhile",
    async (valuesOf) => {
      show(<EditNote valuesOf={valuesOf} />);
      await type("Title", "Gates");
      theirSave();
      // The page now holds version 2 before the submit, while the edit was begun on version 1.
      // Taking over the newer version number quietly would let the save pass unasked, so the form
      // has to remember which copy the edit began with.
      await act(() => queryClient.invalidateQueries());
      await submit();
      await press("Keep my changes");
      await savedAll();
      expect(notes).toMatchObject([{ title: "Gates", body: "At eight" }]);
      expect([input("Title").value, input("Body").value]).toEqual(["Gates", "At eight"]);
    },
  );

  test("whoever opens a record again before a slow line has brought their own last save sees it before they edit", async () => {
    let arrive = () => {};
    // This is the test's own promise and hides the module's variable of the same name. It stands
    // for the read that brings the user's last save, and the page below changes its title to
    // "Gates" when it resolves.
    const lists = new Promise<void>((resolve) => (arrive = resolve));
    awaitOwnChange(lists);
    function Page() {
      const [title, setTitle] = useState("Doors");
      useLayoutEffect(() => void lists.then(() => setTitle("Gates")), []);
      return (
        <FormDialog title="Edit" initialValues={{ id: "1", title }} onSubmit={() => {}} onClose={() => {}}>
          <TextField name="title" label="Title" />
        </FormDialog>
      );
    }
    show(<Page />);
    // The field is held back for as long as the promise is open. Shown now, it would start from
    // "Doors", and the user would edit a value they have already replaced.
    expect(screen.queryByLabelText("Title")).toBeNull();
    act(arrive);
    await screen.findByLabelText("Title");
    expect(input("Title").value).toBe("Gates");
  });

  test("so does whoever opens it from a page that hands over the record as it was at the click", async () => {
    let arrive = () => {};
    awaitOwnChange(new Promise<void>((resolve) => (arrive = resolve)));
    const [note, now] = [{ id: "1", title: "Doors" }, async () => ({ title: "Gates" })];
    const save = vi.fn();
    show(
      <FormDialog
        title="Edit"
        initialValues={note}
        now={now}
        onSubmit={(_, { saved }) => save(saved)}
        onClose={() => {}}
      >
        <TextField name="title" label="Title" />
      </FormDialog>,
    );
    act(arrive);
    await type("Title", "Bar");
    await submit();
    // The answer of now holds only a title, so the id can only come from the initial values: the
    // two are laid over each other. The base is "Gates" and not "Doors", which is why typing "Bar"
    // raises no conflict.
    await waitFor(() => expect(save).toHaveBeenCalledWith({ id: "1", title: "Gates" }));
    expect(screen.queryByRole("alert")).toBeNull();
  });

  test("a page's form is drawn once it has the user's own last save, not from an older copy", async () => {
    let arrive = () => {};
    const queryKey = ["notes", "1"];
    // The copy is dated one second back and the change is noted after it, so the cache holds data
    // that is known to be older than the user's own save. Without the earlier date the two might
    // fall into the same moment.
    queryClient.setQueryData(queryKey, { id: "1", title: "Doors" }, { updatedAt: Date.now() - 1000 });
    noteChange();
    function Page() {
      const queryFn = () =>
        new Promise<{ id: string; title: string }>((resolve) => (arrive = () => resolve({ id: "1", title: "Gates" })));
      const note = useQuery({ queryKey, queryFn });
      return (
        <LoadState of={note}>
          {(initialValues) => (
            <Form initialValues={initialValues} now={false} onSubmit={() => {}}>
              <TextField name="title" label="Title" />
            </Form>
          )}
        </LoadState>
      );
    }
    show(<Page />);
    expect(screen.queryByLabelText("Title")).toBeNull();
    act(arrive);
    await screen.findByLabelText("Title");
    expect(input("Title").value).toBe("Gates");
  });

  test("a dialog beside a list that is being read again after a change in another tab waits for it", async () => {
    const [queryKey, data] = [["notes"], (title: string) => [{ id: "1", title }]];
    queryClient.setQueryData(queryKey, data("Doors"), { updatedAt: Date.now() - 1000 });
    // The page and its button are drawn from the cached list at once, and only the dialog's fields
    // have to wait. Opening it during the read must not freeze "Doors" into the form.
    noteChange();
    let arrive = () => {};
    function Page() {
      const notes = useQuery({
        queryKey,
        queryFn: () => new Promise<ReturnType<typeof data>>((resolve) => (arrive = () => resolve(data("Gates")))),
      });
      const [isOpen, setIsOpen] = useState(false);
      const dialog = { title: "Note", initialValues: notes.data![0]!, onSubmit() {}, onClose() {} };
      return (
        <>
          <button onClick={() => setIsOpen(true)}>Edit</button>
          <FormDialog isOpen={isOpen} {...dialog}>
            <TextField name="title" label="Title" />
          </FormDialog>
        </>
      );
    }
    show(<Page />);
    await press("Edit");
    expect(screen.queryByLabelText("Title")).toBeNull();
    act(arrive);
    await screen.findByLabelText("Title");
    expect(input("Title").value).toBe("Gates");
  });

  test("a form opens although the list, read again after the user's own change, brought nothing new", async () => {
    const [queryKey, list] = [["notes"], [{ id: "1", title: "Doors" }]];
    queryClient.setQueryData(queryKey, list, { updatedAt: Date.now() - 1000 });
    noteChange();
    function Page() {
      // The answer is equal to what is cached, and React Query then keeps the old object. A form
      // that waited for different data would therefore wait for ever; the end of the read has to
      // be enough.
      const notes = useQuery({ queryKey, queryFn: async () => structuredClone(list) });
      return <LoadState of={notes}>{([note]) => <Edit note={note!} />}</LoadState>;
    }
    function Edit({ note }: { note: (typeof list)[0] }) {
      const [isOpen, setIsOpen] = useState(false);
      return (
        <>
          <button onClick={() => setIsOpen(true)}>Edit</button>
          <FormDialog
            isOpen={isOpen}
            title="Note"
            initialValues={note}
            now={false}
            onSubmit={() => {}}
            onClose={() => {}}
          >
            <TextField name="title" label="Title" />
          </FormDialog>
        </>
      );
    }
    show(<Page />);
    await waitFor(() => expect(queryClient.isFetching()).toBe(0));
    await press("Edit");
    await screen.findByLabelText("Title");
  });

  test.each([undefined, refusal(409, { error: "That note has moved" })])(
    "what is sent as it stood says why it was refused, also when the newer version is there already",
    async (fault) => {
      // Without a fault the stub refuses by itself, as version 1 meets version 2, and the general
      // words about a change are expected. With one, the server's own sentence has to win,
      // although the newer copy reaches the page in both cases.
      if (fault) faults.push(fault);
      show(<EditNote />);
      await screen.findByLabelText("Title");
      theirSave();
      await submit();
      await waitFor(() => expect(input("Body").value).toBe("At eight"));
      expect(await alertText()).toMatch(fault ? /^That note has moved$/ : /^This has changed since/);
    },
  );

  test("whoever keeps their changes is asked once, also when somebody saves again before they answer", async () => {
    show(<EditNote valuesOf={(copy) => copy as Note} />);
    await type("Title", "Gates");
    theirSave();
    await submit();
    await screen.findByRole("button", { name: "Keep my changes" });
    // The question was raised by version 2, and now the record is at version 3. Keeping has to
    // build on the newest copy: laid over version 2, the save would be refused and the user asked
    // again, making three writes instead of two.
    Object.assign(notes[0]!, { body: "At nine", version: 3 });
    await act(() => queryClient.invalidateQueries());
    await press("Keep my changes");
    await savedAll();
    expect([writes, notes]).toMatchObject([2, [{ title: "Gates", body: "At nine" }]]);
  });

  test("whoever loads their version gives up what both have changed, and keeps what was typed elsewhere", async () => {
    show(<EditNote />);
    await type("Title", "Gates");
    await type("Body", "At six");
    theirSave();
    await submit();
    // Both have changed the body, so theirs replaces "At six". Only the user has touched the
    // title, so "Gates" stays in the form, still unsaved: the server says "Doors" until the next
    // submit.
    await press("Load their version");
    expect([input("Title").value, input("Body").value]).toEqual(["Gates", "At eight"]);
    expect(notes).toMatchObject([{ title: "Doors", body: "At eight" }]);
    await submit();
    await savedAll();
    expect(notes).toMatchObject([{ title: "Gates", body: "At eight" }]);
  });

  test("what comes back after a reload is the user's edits, which ask before they go over somebody else's save", async () => {
    const page = show(<EditNote />);
    await type("Title", "Gates");
    act(() => void store.dispatch(FETCH_SESSION_FAIL()));
    page.unmount();
    // Emptying the cache makes the list be read anew, as after a reload. The new form thus starts
    // from version 2, while the edits that come back were made on version 1, and that difference
    // is what has to lead to the question.
    queryClient.clear();
    theirSave();
    signIn();
    const changed: object[] = [];
    show(<EditNote onSubmit={(_, { changes }) => changed.push(changes)} />);
    await waitFor(() => expect(input("Title").value).toBe("Gates"));
    await submit();
    await press("Keep my changes");
    await savedAll();
    // The spy runs once for the submit that is refused and once for the one that keeps the
    // changes. Both times it is told only the title, so the restored input counts as an edit of
    // one field and not as a whole old note.
    expect(changed).toEqual([{ title: "Gates" }, { title: "Gates" }]);
    expect(notes).toMatchObject([{ title: "Gates", body: "At eight", version: 3 }]);
  });

  test("what somebody has typed is there again when they return, where its save failed after they had left", async () => {
    let refuse = () => {};
    const onSubmit = () => new Promise((_, reject) => (refuse = () => reject(new Error("This title is taken."))));
    const form = (
      <Form initialValues={BLANK} onSubmit={onSubmit}>
        {fields}
      </Form>
    );
    const page = show(form);
    await type("Title", "Gates");
    await submit();
    // The form is gone before its save has an answer. When the refusal arrives there is no page to
    // show it on, so the input has to be put back where the next form finds it.
    page.unmount();
    await act(async () => refuse());
    const later = show(form);
    await waitFor(() => expect(input("Title").value).toBe("Gates"));

    await submit();
    later.unmount();
    // They have come back in the meantime, and were done with it.
    show(form).unmount();
    // This refusal belongs to the second save. The form has been opened and left since that was
    // sent, so the late failure may no longer bring "Gates" back.
    await act(async () => refuse());
    show(form);
    expect(input("Title").value).toBe("");
  });

  test("input that is kept under another name never replaces what has been typed since", async () => {
    function Answer({ first }: { first: string }) {
      const [name, setName] = useState(first);
      return (
        <Form initialValues={BLANK} draftName={name} onSubmit={() => {}}>
          {fields}
          <button type="button" onClick={() => setName("note")}>
            Internal
          </button>
        </Form>
      );
    }
    const page = show(<Answer first="note" />);
    await type("Title", "Gates");
    act(() => void store.dispatch(FETCH_SESSION_FAIL()));
    page.unmount();
    signIn();
    // The second form starts under another name and so doesn't find "Gates". The button then
    // switches it to the name under which "Gates" is kept, and the "Doors" that was typed in the
    // meantime has to win.
    show(<Answer first="reply" />);
    await type("Title", "Doors");
    await press("Internal");
    expect(input("Title").value).toBe("Doors");
  });

  test("what is new and lost its answer is made once, also after a reload, and the next one that is the same by itself", async () => {
    function Add() {
      const { save } = useNotes();
      return (
        <Form clearsOnSubmit initialValues={BLANK} onSubmit={save}>
          {fields}
        </Form>
      );
    }
    const page = show(<Add />);
    faults.push(answerLost);
    await type("Title", "Bar");
    await submit();
    await alertText();
    act(() => void store.dispatch(FETCH_SESSION_FAIL()));
    page.unmount();
    signIn();
    show(<Add />);
    await waitFor(() => expect(input("Title").value).toBe("Bar"));
    await submit();
    await waitFor(() => expect(input("Title").value).toBe(""));
    // There are two requests but only two notes, "Doors" and a single "Bar": the key has to
    // survive the unmount together with the input. The same text typed again after the success is
    // a new note and needs a new key, which makes three.
    expect([notes.length, writes]).toEqual([2, 2]);
    await type("Title", "Bar");
    await submit();
    await waitFor(() => expect(notes).toHaveLength(3));
  });

  test("input of a record whose values hold no id also comes back after somebody else's save, where it is seen", async () => {
    // The values hold no id, so draftPlace says which record the input belongs to. The second
    // title stands for a colleague's save and must not keep the typed body from coming back. The
    // card starts closed and has to open by itself, or the user wouldn't see what was restored.
    const edit = (title: string) => (
      <CollapsibleCard closed title="The note">
        <Form draftPlace="note/1" initialValues={{ title, body: "At seven" }} onSubmit={() => {}}>
          {fields}
        </Form>
      </CollapsibleCard>
    );
    const page = show(edit("Doors"));
    await press("The note");
    await type("Body", "At six");
    act(() => void store.dispatch(FETCH_SESSION_FAIL()));
    page.unmount();
    signIn();
    show(edit("Bar"));
    await waitFor(() => expect(input("Body").value).toBe("At six"));
    screen.getByRole("button", { name: "The note", expanded: true });
  });

  test("input that was then saved from another device doesn't come back over later changes", async () => {
    history.replaceState(null, "", "/advance/s3cret");
    const edit = (body: string) => (
      <Form draftPlace="note/1" initialValues={{ title: "Doors", body }} onSubmit={() => {}}>
        {fields}
      </Form>
    );
    let page = show(edit("At seven"));
    await type("Body", "At six");
    // In the first round the record already says "At six", so what was kept has nothing left to
    // add. In the second it says "At nine", and an "At six" that had survived the first round
    // would show up here in its place.
    for (const saved of ["At six", "At nine"]) {
      // A tab that is closed takes its own storage with it.
      sessionStorage.clear();
      page.unmount();
      page = show(edit(saved));
      await waitFor(() => expect(input("Body").value).toBe(saved));
    }
    history.replaceState(null, "", "/");
  });

  test("a date that can't be read goes with the changes that are discarded", async () => {
    show(
      <Form initialValues={{ title: "Doors", body: "At seven", endsOn: "2027-05-01" }} onSubmit={() => {}}>
        {fields}
        <DateField name="endsOn" label="Ends on" />
        <SaveBar />
      </Form>,
    );
    // Read from the field and not written out, since the way a date is displayed may depend on the
    // locale.
    const saved = input("Ends on").value;
    await type("Title", "Gates");
    await user.clear(input("Ends on"));
    await user.type(input("Ends on"), "7/1/27{Tab}");
    await screen.findByText(/isn't a date/);
    expect(input("Ends on").value).toBe("7/1/27");
    // The unreadable text and its message belong to the field, so putting the form's values back
    // isn't enough: the field has to show the saved date again and drop its complaint.
    await press("Discard");
    await waitFor(() => expect([input("Title").value, input("Ends on").value]).toEqual(["Doors", saved]));
    expect(screen.queryByText(/isn't a date/)).toBeNull();
  });

  test("a conflict that the page finds itself is settled with the form's own values", async () => {
    // The user turns "Doors" into "Gates" while the newer copy says "Bar", so layOver throws from
    // within onSubmit. It works on the form's own values, and loading their version must give
    // "Bar". The title "Unreadable" would show that the copy had been sent through valuesOf.
    const newer = { ...notes[0]!, title: "Bar" };
    show(
      <Form
        initialValues={notes[0]!}
        valuesOf={() => ({ ...newer, title: "Unreadable" })}
        onSubmit={(note, { saved }) => layOver(newer, saved, note)}
      >
        {fields}
      </Form>,
    );
    await type("Title", "Gates");
    await submit();
    await press("Load their version");
    expect(input("Title").value).toBe("Bar");
  });

  test.each<[string, boolean, object, FormOptions<Pick<Note, "title" | "body">>["undivided"]?]>([
    ["the same field", true, { title: "Bar" }],
    ["another field", false, { body: "At eight" }],
    ["another part of the same choice", true, { body: "At eight" }, [["title", "body"]]],
    ["one's own save, whose answer was lost", false, { title: "Gates" }],
  ])("without a version, %s saved meanwhile is asked about: %s", async (_, asks, theirs, undivided) => {
    let held = { title: "Doors", body: "At seven" };
    // The initial values stay what they were at the start, whereas now reads the variable when it
    // is called and so reports the colleague's save. Comparing the two is the only way to notice
    // it, since these records carry no version.
    const options = { initialValues: held, now: async () => held, undivided };
    const save = vi.fn((changes: object) => void (held = { ...held, ...changes }));
    show(
      <Form {...options} onSubmit={(_values, { changes }) => save(changes)}>
        {fields}
        <SaveBar />
      </Form>,
    );
    await type("Title", "Gates ");
    held = { ...held, ...theirs };
    const before = held;
    await submit();
    if (asks) await press("Keep my changes");
    await savedAll();
    // In the last case but one, title and body count as one choice, so keeping one's own title
    // also puts "At seven" back over their "At eight". Without that grouping the colleague's body
    // stays. The final space is kept, yet "Gates" on the server still counts as the user's own
    // save.
    expect(held).toEqual({ title: "Gates ", body: undivided ? "At seven" : before.body });
    expect([save.mock.calls.length, screen.queryByRole("alert")]).toEqual([1, null]);
  });

  test("the browser asks before a reload only while the form saves, which may begin with a look at the record", async () => {
    let look = () => {};
    const now = () => new Promise<undefined>((seen) => (look = () => seen(undefined)));
    const save = vi.fn();
    show(
      <Form initialValues={{ title: "Doors", body: "" }} now={now} onSubmit={save}>
        {fields}
      </Form>,
    );
    // fireEvent returns false when a listener has prevented the event, which is how a page makes
    // the browser ask. True therefore means that the reload goes ahead without a question.
    const mayReload = () => fireEvent(window, new Event("beforeunload", { cancelable: true }));
    await type("Title", "Gates");
    expect(mayReload()).toBe(true);
    await submit();
    // The look at the record is still open and onSubmit hasn't been called, but the user has
    // pressed save. The question has to cover this stretch as well.
    expect([mayReload(), save.mock.calls.length]).toEqual([false, 0]);
    await act(async () => look());
    await waitFor(() => expect([mayReload(), save.mock.calls.length]).toEqual([true, 1]));
  });

  test.each([
    ["also by a form whose record nobody else changes", undefined, false],
    ["but not by one that signs somebody in", false, true],
  ] as const)("a reload during the save is asked about, %s", async (_, draftName, isSilent) => {
    const save = () => new Promise(() => {});
    show(
      <Form initialValues={{ title: "", body: "" }} now={false} draftName={draftName} onSubmit={save}>
        {fields}
      </Form>,
    );
    await type("Title", "Gates");
    await submit();
    expect(fireEvent(window, new Event("beforeunload", { cancelable: true }))).toBe(isSilent);
  });

  test("nor do two people's changes that break the form's rules only together go through unasked", async () => {
    let held = { least: "4", most: "8" };
    // These are texts and compare as texts, which works for single digits. "6" up to "8" is
    // allowed, and so is "4" up to "5", but the user's "6" with the colleague's "5" isn't. The
    // clash appears only once both changes are put together.
    const validate = ({ least, most }: typeof held) => (least > most ? { least: "Too many" } : {});
    const save = vi.fn();
    show(
      <Form initialValues={held} now={async () => held} validate={validate} onSubmit={save}>
        <TextField name="least" label="Least" />
        <TextField name="most" label="Most" />
        <SaveBar />
      </Form>,
    );
    await type("Least", "6");
    held = { ...held, most: "5" };
    await submit();
    await press("Keep my changes");
    // Keeping the changes leads back to the form's own rule and not to the server: the merged
    // values are shown with the error, and nothing is sent.
    await screen.findByText("Too many");
    expect(input("Most").value).toBe("5");
    expect(save).not.toHaveBeenCalled();
  });

  test("one's own save, whose answer was lost, is no conflict", async () => {
    faults.push(answerLost);
    show(<EditNote />);
    await type("Title", "Gates");
    await submit();
    // No second submit is needed. The note was stored before the answer got lost, and the list
    // that is read afterwards shows what was sent, so the form can settle by itself after one
    // write.
    await savedAll();
    expect([screen.queryByRole("alert"), input("Title").value, writes]).toEqual([null, "Gates", 1]);
  });

  test.each<[string, string, boolean, { body?: string; hasCopy?: boolean }?]>([
    ["something else after the lists show it", "Bar", false],
    ["the old value after the lists show it", "Doors", false],
    ["something else before the lists show it", "Bar", true],
    ["the old value before the lists show it", "Doors", true],
    ["the old value before the server's copy is known", "Doors", true, { hasCopy: false }],
    ["the old value beside a new one before the lists show it", "Doors", true, { body: "At eight" }],
  ])("after a lost answer, %s is saved without a question", async (...[, title, isEarly, more]) => {
    // Without valuesOf the form can't read the copy that comes with a 409, so it has to wait for
    // the list to learn that the newer version is its own.
    const { body = "At seven", hasCopy = true } = more ?? {};
    show(<EditNote valuesOf={hasCopy ? (copy) => copy as Note : undefined} />);
    await type("Title", "Gates");
    await type("Body", body);
    let arrive = () => {};
    // Set only after the page has read its list, so the first read isn't held up. The ones after
    // the save wait until the test lets them through.
    lists = new Promise((resolve) => (arrive = resolve));
    faults.push(answerLost);
    await submit();
    await alertText();
    if (!isEarly) await act(async () => arrive());
    await type("Title", title);
    // "Doors" is what the form began with, yet it counts as a change here: the lost save may have
    // put "Gates" on the server, and going back to the old title has to be saved too.
    screen.getByText("Unsaved changes");
    // In the early cases this goes out while the page still knows version 1 and the server is at
    // 2. The refusal has to be recognised as caused by the user's own lost save and not by a
    // colleague. In the others, the list arrives before the next edit.
    if (isEarly) await submit();
    await act(async () => arrive());
    if (!isEarly) await submit();
    await waitFor(() => expect(notes[0]).toMatchObject({ title, body }));
    await savedAll();
    expect([screen.queryByRole("alert"), input("Title").value]).toEqual([null, title]);
  });

  test("after a request that never arrived, what a colleague has saved in the same words is asked about no more", async () => {
    faults.push(dropped);
    show(<EditNote valuesOf={(copy) => copy as Note} />);
    await type("Title", "Gates");
    await submit();
    await alertText();
    await type("Title", "Bar");
    // The first request never arrived, so "Bar" is the colleague's work. The user now wants the
    // same word, and the server refuses version 1, but no value is left to disagree about.
    Object.assign(notes[0]!, { title: "Bar", version: 2 });
    await submit();
    await savedAll();
    expect([screen.queryByRole("alert"), input("Title").value]).toEqual([null, "Bar"]);
  });

  test("whoever wanted it sent too reads that the answer was lost, although it was saved", async () => {
    const SendNote = () => {
      const { list, save } = useNotes();
      return (
        list && (
          <Form initialValues={list[0]!} onSubmit={(note) => save(note)}>
            {({ submit: submitFor }) => (
              <>
                {fields}
                <button type="button" onClick={() => submitFor("send")}>
                  Save and send
                </button>
              </>
            )}
          </Form>
        )
      );
    };
    faults.push(answerLost);
    show(<SendNote />);
    await type("Title", "Gates");
    await press("Save and send");
    // Waits until the page has the saved note and only then looks at the alert. The list proves
    // that the note was saved but can't prove that it was sent, so the warning has to outlast this
    // read, and the user presses once more.
    await waitFor(() => expect(queryClient.getQueryData(["event", "7", "notes"])).toMatchObject([{ version: 2 }]));
    expect(await alertText()).toMatch(/may have been saved/);
    await press("Save and send");
    await waitFor(() => expect([writes, screen.queryByRole("alert")]).toEqual([2, null]));
  });
});

test("two people's changes are a conflict where the form's rules object to both together", () => {
  // The entry is false when the rule is content, so a key in the result doesn't by itself mean an
  // error; its value has to be looked at.
  const check = ({ from, to }: Record<"from" | "to", number>) => ({ to: to <= from && "Too early" });
  // Somebody else has moved the start from 1 to 3. An end of 4 fits both starts and gives 3 to 4.
  // An end of 2 fits the old start but not the new one, so the changes clash although they touch
  // different fields.
  const layEndOver = (to: number) => layOver({ from: 3, to: 9 }, { from: 1, to: 9 }, { from: 1, to }, check);
  expect(layEndOver(4)).toEqual({ from: 3, to: 4 });
  expect(() => layEndOver(2)).toThrow("Somebody else");
});

// The columns are the record before, a colleague's change and one's own. In each row the two touch
// fields that mean something only together: 600 typed as pounds would become 600 euros if it were
// laid over the new currency.
test.each<[string, object, object, object]>([
  ["a sum in another currency", { currency: "GBP", fee: 500 }, { currency: "EUR" }, { fee: 600 }],
  ["a deposit in another currency", { feeCurrency: "GBP", deposit: 500 }, { feeCurrency: "EUR" }, { deposit: 600 }],
  ["an amount that is a percentage by now", { feeMode: "%", feeValue: 20 }, { feeMode: "£" }, { feeValue: 25 }],
  ["a period that has moved", { startsOn: 1, endsOn: 3 }, { startsOn: 8, endsOn: 9 }, { endsOn: 4 }],
  [
    "another contact's email",
    { contactName: "Ann", contactEmail: "a@" },
    { contactName: "Bo", contactEmail: "b@" },
    { contactEmail: "ann@" },
  ],
  [
    "another person's phone",
    { contactName: "", email: "", phone: "" },
    { contactName: "Bo", email: "b@", phone: "2" },
    { contactName: "Cy", email: "c@" },
  ],
  [
    "another kind of choice",
    { buyer: { mode: "new", id: "", email: "a@" } },
    { buyer: { mode: "existing", id: "", email: "a@", customer: 7 } },
    { buyer: { mode: "new", id: "", email: "ann@" } },
  ],
  [
    "another choice's details",
    { place: { id: 1, size: 5, name: "A" } },
    { place: { id: 2, size: 6, name: "B" } },
    { place: { id: 3, size: 5, name: "C" } },
  ],
])("what one keeps isn't mixed with %s", (_, before, theirs, own) => {
  const [newer, after] = [
    { ...before, ...theirs },
    { ...before, ...own },
  ];
  // The user's version is taken as a whole, including the parts they didn't touch, so the first
  // row ends as 600 in GBP. layOver, which doesn't put one side over the other, has to refuse the
  // same input.
  expect(withEdits(newer, before, after)).toEqual(after);
  expect(() => layOver(newer, before, after)).toThrow("Somebody else");
});

test("changes that can both stand are kept: of two sums in one currency, a period's two ends, and one list", () => {
  const before = { currency: "GBP", fee: 500, deposit: 100, startsOn: 4, endsOn: 6, attendees: ["Ann"] };
  const newer = { ...before, fee: 600, startsOn: 3, attendees: ["Ann", "Bo"] };
  const own = { deposit: 200, endsOn: 7, attendees: ["Ann", "Cy"] };
  // The fee and the start come from the newer copy, the deposit and the end from the user. In the
  // merged list the user's entries come first and the colleague's new one follows them.
  const both = { ...newer, ...own, attendees: ["Ann", "Cy", "Bo"] };
  expect(withEdits(newer, before, { ...before, ...own })).toEqual(both);
});

test.each<[string, object, object, object]>([
  [
    "two sums in the currency that both have changed to",
    { currency: "GBP", fee: 500, deposit: 100 },
    { currency: "EUR", fee: 600 },
    { currency: "EUR", deposit: 120 },
  ],
  [
    "a sum in another currency, and when it is due",
    { feeCurrency: "GBP", fee: 500, depositDueDate: "2027-01-04" },
    { feeCurrency: "EUR", fee: 600 },
    { depositDueDate: "2027-01-11" },
  ],
  [
    "one person's phone, and which email is theirs",
    { name: "Ann", email: "", phone: "" },
    { email: "work@", phone: "1" },
    { email: "home@" },
  ],
  [
    "an email, and whose it is",
    { contactName: "", contactEmail: "" },
    { contactName: "Ann", contactEmail: "ann@" },
    { contactEmail: "office@" },
  ],
  [
    "the last day that only somebody else has given",
    { firstDay: "", lastDay: "" },
    { firstDay: "2027-01-05", lastDay: "2027-01-06" },
    { firstDay: "2027-01-04" },
  ],
])("two people's changes stay beside each other: %s", (_, before, theirs, own) => {
  // The counterpart of the refused mixtures: plain field-by-field laying over is right here. In
  // the first row both have changed to EUR, so a fee of 600 and a deposit of 120 are in the same
  // currency and can stand together.
  const newer = { ...before, ...theirs };
  expect(withEdits<object>(newer, before, { ...before, ...own })).toEqual({ ...newer, ...own });
});

test("whoever keeps a figure keeps its switch, and lists under one that both have switched on are merged", () => {
  const [off, on] = [
    { isOn: false, rows: [] as string[] },
    { isOn: true, rows: ["a"] },
  ];
  // The arguments follow withEdits: their copy, the one before, then one's own. The switch and its
  // rows are named as one undivided choice.
  const merged = (theirs: typeof on, before: typeof on, own: typeof on) =>
    withEdits(theirs, before, own, [["isOn", "rows"]]);
  // They have switched it off and the user has added "b". Keeping only the rows would leave them
  // under a switch that is off, so the switch comes along. In the next line both have switched it
  // on, so there is no such clash and the two lists are joined, the user's row first.
  expect(merged(off, on, { isOn: true, rows: ["a", "b"] })).toEqual({ isOn: true, rows: ["a", "b"] });
  expect(merged(on, off, { isOn: true, rows: ["b"] })).toEqual({ isOn: true, rows: ["b", "a"] });
});

test.each([
  ["open", { checkIn: "", checkOut: "" }, { checkIn: "2027-01-22", checkOut: "2027-01-23" }, { checkIn: "2027-01-21" }],
  [
    "in words",
    { arrival: "Train at 5", departure: "Last train" },
    { arrival: "Train at 6", departure: "By car" },
    { arrival: "Bus" },
  ],
])(
  "whoever keeps their start of a period and has left its end %s leaves a colleague's end",
  (_, before, theirs, own) => {
    // The end wasn't touched by the user, either because it was empty or because it is plain
    // words. The open period thus runs from the 21st, which is theirs to keep, to the colleague's
    // 23rd.
    expect(withEdits<object>(theirs, before, { ...before, ...own })).toEqual({ ...theirs, ...own });
  },
);

test.each([
  ["on a venue's clock", "2027-01-08T", "2027-01-09T"],
  ["in UTC", "2027-01-08 ", "2027-01-09 "],
])("a period that one person moves to another day goes there with the other's new end, %s", (_, friday, saturday) => {
  // The day is passed in with its separator at the end, "T" or a space, so one body covers both
  // ways of writing a time.
  const from = (day: string, startsAt: string, endsAt: string) => ({
    startsAt: `${day}${startsAt}:00`,
    endsAt: `${day}${endsAt}:00`,
  });
  const [before, longer, moved] = [
    from(friday, "16:00", "17:00"),
    from(friday, "16:00", "17:30"),
    from(saturday, "10:00", "11:00"),
  ];
  // One person has added half an hour to the end, the other has moved the hour to Saturday at
  // 10:00. Whoever did which, the result is 10:00 to 11:30. Taking the end as it was written would
  // leave it on Friday, before the start.
  for (const [theirs, own] of [
    [moved, longer],
    [longer, moved],
  ] as const)
    expect(withEdits(theirs, before, own)).toEqual(from(saturday, "10:00", "11:30"));
});

test("of a time of sale whose end somebody has chosen anew, one keeps one's own hour on their day", () => {
  const from = (startsAt: string, endsAt: string) => ({ startsAt: `2027-01-${startsAt}`, endsAt: `2027-01-${endsAt}` });
  // Their start moves by four days and their end by seven, so the end was chosen anew and not just
  // carried along. The user's 20:00 is then put on their 10th. Adding the user's two extra hours
  // to their 12:00 would give 14:00 instead.
  const before = from("01T10:00:00", "03T18:00:00");
  const kept = withEdits(from("05T10:00:00", "10T12:00:00"), before, from("01T10:00:00", "03T20:00:00"));
  expect(kept).toEqual(from("05T10:00:00", "10T20:00:00"));
});

test("changes go onto a newer copy field by field, but not over somebody else's change of the same", () => {
  const before = { about: { tone: "Warm", audience: "All" }, colours: ["red"], name: "Wick" };
  const newer = { about: { tone: "Dry", audience: "All" }, colours: ["red", "blue"], name: "Wick" };
  const after = { about: { tone: "Warm", audience: "Adults" }, colours: ["red"], name: "Wicks" };
  // The tone and the colours were changed by one side only, the audience and the name by the
  // other, so nothing overlaps. A group is compared by its parts, or the two edits within "about"
  // would clash.
  expect(layOver(newer, before, after)).toEqual({
    about: { tone: "Dry", audience: "Adults" },
    colours: ["red", "blue"],
    name: "Wicks",
  });
  for (const own of [{ colours: ["green"] }, { about: { tone: "Loud", audience: "All" } }])
    expect(() => layOver(newer, before, { ...before, ...own })).toThrow("Somebody else");
  // Edits that are kept go over the same field of somebody else, and leave the others of its group.
  const { about } = withEdits(newer, before, { ...before, about: { tone: "Warm", audience: "Adults" } });
  expect(about).toEqual({ tone: "Dry", audience: "Adults" });
  const own = { tone: "Loud", audience: "All" };
  // Here both have changed the tone, from "Warm" to "Dry" and to "Loud". Unlike layOver, which
  // throws on this, withEdits lets the user's value win.
  expect(withEdits(newer, before, { ...before, about: own }).about).toEqual(own);
  const theirs = { about: { tone: "Dry", audience: "Adults" } };
  expect(withEdits(theirs, { about: { tone: "", audience: "" } }, { about: { tone: "Loud", audience: "" } })).toEqual({
    about: { tone: "Loud", audience: "Adults" },
  });
  // A new hour stays on the day to which somebody else has moved it. By UTC, that may be another day.
  const at = (from: string, to: string, mine: string) => withEdits({ at: to }, { at: from }, { at: mine }).at;
  // The user changed only the hour, to 9:00, and the colleague moved the day to the 13th: the
  // result has both and follows the user's way of writing. In the next line it is the other way
  // round, the user's day with the colleague's 11:00.
  expect(at("2027-02-06 10:00", "2027-02-13 11:00", "2027-02-06T09:00:00")).toBe("2027-02-13T09:00:00");
  expect(at("2027-02-06T10:00:00", "2027-02-06T11:00:00", "2027-02-07T10:00:00")).toBe("2027-02-07T11:00:00");
  // These times have a space in place of the "T", and the colleague's new one has crossed
  // midnight. Day and hour can't be taken apart here, so the user's value stands whole.
  expect(at("2027-02-06 23:00:00", "2027-02-14 01:00:00", "2027-02-06 22:00:00")).toBe("2027-02-06 22:00:00");
  // The user's own last save may come back without the seconds that a date field writes.
  expect(isContested({ at: "2027-02-13T11:00" }, { at: "" }, { at: "2027-02-13T11:00:00" })).toBe(false);
  // A time and its unit are one choice.
  const [inDays, inWeeks] = [
    { amount: 1, unit: "days", name: "Wick" },
    { amount: 2, unit: "weeks", name: "Wicks" },
  ];
  // The user's 3 was meant as days, so it brings its unit along; beside the colleague's unit it
  // would read as three weeks. The name is a group of its own, and their new one stays.
  expect(withEdits(inWeeks, inDays, { ...inDays, amount: 3 }, [["amount", "unit"], ["name"]])).toEqual({
    amount: 3,
    unit: "days",
    name: "Wicks",
  });
  // So are those of a row; the other rows are anybody's.
  const other = { id: "2", amount: 5, kind: "off" };
  const rowsWith = (row: object, ...others: object[]) => ({
    rows: [{ id: "1", amount: 5, kind: "off", ...row }, ...others],
  });
  // In row 1 the colleague has changed the kind and the user the amount. Since the two are one
  // choice, the user's row keeps the kind "off" with its 6. The second row exists only in the
  // newer copy and is carried over.
  expect(
    withEdits(rowsWith({ kind: "price" }, other), rowsWith({}), rowsWith({ amount: 6 }), [["kind", "amount"]]),
  ).toEqual(rowsWith({ amount: 6 }, other));
});

/**
 * Where a test doesn't care about the text it equals the key, so a row with any other text is one
 * that somebody has edited.
 */
const row = (key: string, text = key) => ({ key, text });
const [one, two] = [
  { id: 1, name: "One" },
  { id: 2, name: "Two" },
];
const ofKeys = [row("a"), row("b")];
/**
 * It has neither a key nor an id, so two of them are equal in every respect and can be told apart
 * only by their place in the list.
 */
const steward = { name: "Steward", quantity: 1, price: 80 };

// Rows with a key or an id are followed by it through changes of order. Others have to be
// recognised by what they hold or where they stand. In "a new row" the user removes "a", edits "b"
// and adds "d" while a colleague adds "c": the result is the edited "b", then "d", then "c". A
// removal by either side holds, even where the other has edited a neighbour. A new row of one's
// own that is already there with an id is taken as the one whose answer was lost and isn't added
// twice.
test.each<[string, Record<"theirs" | "before" | "own" | "kept", unknown[]>]>([
  [
    "another row",
    {
      before: ofKeys,
      theirs: [row("a", "theirs"), row("b")],
      own: [row("a"), row("b", "own")],
      kept: [row("a", "theirs"), row("b", "own")],
    },
  ],
  [
    "the same row",
    {
      before: ofKeys,
      theirs: [row("a"), row("b", "theirs")],
      own: [row("a"), row("b", "own")],
      kept: [row("a"), row("b", "own")],
    },
  ],
  [
    "a new row",
    {
      before: ofKeys,
      theirs: [...ofKeys, row("c")],
      own: [row("b", "own"), row("d")],
      kept: [row("b", "own"), row("d"), row("c")],
    },
  ],
  [
    "rows that somebody else has put in another order, with a new one among them",
    {
      before: ofKeys,
      theirs: [row("b"), row("c"), row("a")],
      own: [row("a", "own"), row("d"), row("b")],
      kept: [row("b"), row("c"), row("a", "own"), row("d")],
    },
  ],
  [
    "the user's own order",
    {
      before: ofKeys,
      theirs: [row("a", "theirs"), row("b")],
      own: ofKeys.toReversed(),
      kept: [row("b"), row("a", "theirs")],
    },
  ],
  ["fewer rows", { before: ofKeys, theirs: [row("b")], own: [row("a"), row("b", "own")], kept: [row("b", "own")] }],
  [
    "a new row with an id, beside one without",
    { before: [one], theirs: [one, two], own: [one, { name: "Mine" }], kept: [one, { name: "Mine" }, two] },
  ],
  [
    "two people's new rows, which got no id",
    {
      before: [one],
      theirs: [one, { id: "", name: "Theirs" }],
      own: [one, { id: "", name: "Mine" }],
      kept: [one, { id: "", name: "Mine" }, { id: "", name: "Theirs" }],
    },
  ],
  [
    "one's own new row, whose answer was lost",
    { before: [one], theirs: [one, two], own: [one, { id: "", name: "Two" }], kept: [one, two] },
  ],
  [
    "one's own first row, in place of an empty one, whose answer was lost",
    { before: [{ text: "" }], theirs: [{ id: "1", text: "a" }], own: [{ text: "a " }], kept: [{ id: "1", text: "a" }] },
  ],
  [
    "two people's first rows, in place of an empty one",
    {
      before: [{ text: "" }],
      theirs: [{ id: "1", text: "a" }],
      own: [{ text: "b" }],
      kept: [{ text: "b" }, { id: "1", text: "a" }],
    },
  ],
  [
    "another row that was chosen by its id alone",
    {
      before: [{ id: 1 }],
      theirs: [{ id: 1 }, { id: 2 }],
      own: [{ id: 1 }, { id: 3 }],
      kept: [{ id: 1 }, { id: 3 }, { id: 2 }],
    },
  ],
  ["texts", { before: ["a", "b"], theirs: ["b", "c"], own: ["a", "b", "d"], kept: ["b", "d", "c"] }],
  ["ids that are numbers", { before: [1, 3], theirs: [1, 5], own: [3, 4], kept: [4, 5] }],
  [
    "rows without keys",
    {
      before: [{ x: 1 }, { x: 2 }],
      theirs: [{ x: 7 }, { x: 2 }],
      own: [{ x: 1 }, { x: 3 }],
      kept: [{ x: 7 }, { x: 3 }],
    },
  ],
  [
    "the same row without a key, beside a new one",
    {
      before: [{ x: 1, y: 1 }, { x: 2 }],
      theirs: [{ x: 1, y: 5 }, { x: 2 }, { x: 7 }],
      own: [{ x: 3, y: 1 }, { x: 2 }],
      kept: [{ x: 3, y: 1 }, { x: 2 }, { x: 7 }],
    },
  ],
  [
    "another detail of a row that has a name but no key",
    {
      before: [{ airline: "", flight: "NV418", arrival: "14:35" }],
      theirs: [{ airline: "", flight: "NV418", arrival: "16:00" }],
      own: [{ airline: "Norse Vale", flight: "NV418", arrival: "14:35" }],
      kept: [{ airline: "Norse Vale", flight: "NV418", arrival: "16:00" }],
    },
  ],
  [
    "a changed row that somebody else has changed, too, and whose neighbour they have removed",
    {
      before: [{ name: "Posters" }, { name: "Flyers", quantity: 500, price: 10 }],
      theirs: [{ name: "Flyers", quantity: 500, price: 12 }],
      own: [{ name: "Posters" }, { name: "Flyers", quantity: 700, price: 10 }],
      kept: [{ name: "Flyers", quantity: 700, price: 12 }],
    },
  ],
  [
    "one of two equal rows, which both have changed",
    {
      before: [steward, steward],
      theirs: [{ ...steward, price: 95 }, steward],
      own: [{ ...steward, quantity: 3 }, steward],
      kept: [{ ...steward, quantity: 3, price: 95 }, steward],
    },
  ],
  [
    "a new row that equals another",
    {
      before: [{ name: "Ropes" }, steward],
      theirs: [{ name: "Ropes" }, steward, steward],
      own: [{ name: "Ropes", quantity: 2 }, steward],
      kept: [{ name: "Ropes", quantity: 2 }, steward, steward],
    },
  ],
  [
    "two equal new rows of one's own, whose answer was lost",
    {
      before: [one],
      theirs: [one, two, { ...two, id: 3 }],
      own: [one, { name: "Two" }, { name: "Two" }],
      kept: [one, two, { ...two, id: 3 }],
    },
  ],
  [
    "a row without a key that somebody else has replaced by a new one",
    {
      before: [{ x: 1 }, { x: 2 }],
      theirs: [{ x: 2 }, { x: 7 }],
      own: [{ x: 3 }, { x: 2 }],
      kept: [{ x: 3 }, { x: 2 }, { x: 7 }],
    },
  ],
  [
    "more rows without keys",
    { before: [{ x: 1 }], theirs: [{ x: 1 }, { x: 7 }], own: [{ x: 2 }], kept: [{ x: 2 }, { x: 7 }] },
  ],
])("edits of a list are kept beside somebody else's change: %s", (_, { theirs, before, own, kept }) => {
  // The lists are wrapped in a record because edits are compared field by field. The order of the
  // result is part of what is checked.
  expect(withEdits({ rows: theirs }, { rows: before }, { rows: own }).rows).toEqual(kept);
});

describe("a question about a record that changes meanwhile", () => {
  const asked = { status: "requested", version: 1 };
  // Set by the component when it mounts, so it can be called only after the question has been
  // shown. It changes the row from outside, as a fresh read would.
  let change: (now: typeof asked) => void;
  const send = vi.fn<(version: number) => Promise<void>>();

  // The dialog is told to rest on the status alone, while the version goes straight into the send.
  // A new version by itself therefore raises no objection, but the answer still goes out with the
  // latest one.
  function Question() {
    const [{ status, version }, setRow] = useState(asked);
    useLayoutEffect(() => void (change = (now) => act(() => setRow(now))), []);
    return (
      <ReasonDialog
        title="Decline?"
        body="Ines hears of it."
        confirmLabel="Decline"
        required={false}
        restsOn={status}
        onConfirm={() => send(version)}
        onClose={() => {}}
      />
    );
  }

  // The void matters: the mock returns itself, and Vitest takes a function that beforeEach returns
  // for a clean-up to be called after the test. Resetting also drops a rejection that was queued
  // but not used.
  beforeEach(() => void send.mockReset().mockResolvedValue());

  test("it is read out whole, not only its title", () => {
    show(<Question />);
    expect(screen.getByRole("dialog", { name: "Decline?", description: /^Ines hears of it/ })).toBeTruthy();
  });

  test("what the answer rests on is looked at again, and nothing else stops it", async () => {
    show(<Question />);
    // The status moves from "requested" to "accepted" under the open question, so the first press
    // only shows that. The user has then seen it, and the later step to version 3 leaves the
    // status alone, so the second press sends 3.
    change({ status: "accepted", version: 2 });
    await press("Decline");
    expect(await alertText()).toMatch(/^This has changed since/);
    expect(send).not.toHaveBeenCalled();
    change({ status: "accepted", version: 3 });
    await press("Decline");
    expect(send.mock.calls).toEqual([[3]]);
  });

  test("an answer that was lost is sent again as it was", async () => {
    show(<Question />);
    // The code marks the failure as one without a known outcome. The row that then says "declined"
    // may be the result of this very answer, so the repeat goes out with version 1 again and isn't
    // stopped by the new status.
    send.mockRejectedValueOnce(Object.assign(new Error("Lost"), { code: "request_failed" }));
    await press("Decline");
    await screen.findByRole("alert");
    change({ status: "declined", version: 2 });
    await press("Decline");
    expect(send.mock.calls).toEqual([[1], [1]]);
  });

  test("the user's own last change, which a slow line has yet to bring, isn't taken for a colleague's", async () => {
    let arrive = () => {};
    const answer = new Promise<void>((resolve) => (arrive = resolve));
    function Shortlist() {
      const shortlist = useWrite({ write: () => answer });
      const [isOpen, setIsOpen] = useState(false);
      // The question opens while the write is still unanswered, so it starts from the status
      // before the user's own change. The array only serves to do both in one expression.
      const start = () => [shortlist.start(), setIsOpen(true)];
      return isOpen ? <Question /> : <button onClick={start}>Shortlist</button>;
    }
    show(<Shortlist />);
    await press("Shortlist");
    // The new status arrives while the user's write is still open and so counts as its result.
    // Decline then sends version 2 at the first press, without a warning.
    change({ status: "shortlisted", version: 2 });
    await act(async () => arrive());
    await press("Decline");
    expect(send.mock.calls).toEqual([[2]]);
  });
});

test("a write from a button asks first, and tells its failure in a toast", async () => {
  function Page() {
    const { save } = useNotes({ confirm: { title: "Add note?" } });
    return (
      <>
        <button onClick={() => save.start(BLANK)}>Add</button>
        {save.dialog}
      </>
    );
  }
  faults.push(refusal(422, { errors: { title: "Needs a title" } }));
  show(<Page />);
  await press("Add");
  await press("Cancel");
  await closed();
  // Cancelling sends nothing and says nothing, and the queued refusal is still waiting. The second
  // round confirms and meets it.
  expect([writes, toasts()]).toEqual([0, []]);
  await press("Add");
  await user.click(within(await screen.findByRole("dialog")).getByText("Confirm"));
  await waitFor(() => expect(toasts()).toEqual(["Needs a title"]));
});

test("what lost its answer is written anew once a later write is through", async () => {
  const known = new Set<string>();
  let state = "";
  async function write(next: string, { key }: Attempt) {
    // Plays a server that remembers keys: a known key changes nothing. The first "on" is stored
    // but loses its answer, then "off" goes through. If the last "on" were sent under the first
    // key it would be ignored and the state would stay "off", so it needs a new one.
    if (!known.has(key)) state = next;
    known.add(key);
    if (known.size === 1) await dropped();
  }
  const { result } = renderHook(() => useWrite({ write }));
  for (const next of ["on", "off", "on"]) await act(() => result.current(next).catch(claimFailure));
  expect(state).toBe("on");
});

test("what another area shows was fresh until the user's change, and is read anew on the next visit", async () => {
  const queryFn = vi.fn(() => "4 payments due");
  const visit = () => queryClient.fetchQuery({ queryKey: ["payments-due"], queryFn });
  // This write names nothing to refresh. The second visit is served from the cache, which keeps
  // the count at 1, and the finished write alone has to make the third one read again.
  const { result } = renderHook(() => useWrite({ write: () => new Promise((done) => setTimeout(done, 5)) }));
  await visit();
  await visit();
  expect(queryFn).toHaveBeenCalledTimes(1);
  await act(() => result.current());
  await visit();
  expect(queryFn).toHaveBeenCalledTimes(2);
});

test("on a slow line, whoever saves goes on once the lists show it", async () => {
  vi.useFakeTimers();
  // The value is read after the three seconds and not before them, so an answer shows the state at
  // its arrival.
  const slowly = <Value,>(read: () => Value) =>
    new Promise<Value>((resolve) => setTimeout(() => resolve(read()), 3000));
  let title = "Doors";
  const list = new QueryObserver(queryClient, { queryKey: ["event", "7"], queryFn: () => slowly(() => title) });
  // Subscribing keeps the query in use, so that it is read again after the write. The function
  // that ends the subscription is handed on to run after the test.
  onTestFinished(list.subscribe(() => {}));
  await vi.advanceTimersByTimeAsync(3000);
  const write = () => slowly(() => void (title = "Gates"));
  const { result } = renderHook(() => useWrite({ write, refreshes: { eventId: "7" } }));
  // Started before the clock is moved. The write takes the first three seconds and the new read
  // the next three. A promise that resolved with the write alone would still find "Doors" here.
  const shown = result.current().then(() => list.getCurrentResult().data);
  await act(() => vi.advanceTimersByTimeAsync(6000));
  expect(await shown).toBe("Gates");
});

test("what lost its answer is the same write after an afternoon, and a new one the next day", async () => {
  const keys: string[] = [];
  const write = (_: string, { key }: Attempt) => (keys.push(key), dropped());
  const { result } = renderHook(() => useWrite({ write }));
  const start = Date.now();
  for (const hours of [0, 5, 24]) {
    // Only the reading of the date is replaced, so the hours pass at once. After 5 hours the
    // repeat still has the first key; after 24 it gets a new one and counts as a separate write.
    vi.spyOn(Date, "now").mockReturnValue(start + hours * 3_600_000);
    await act(() => result.current("Anna").catch(claimFailure));
  }
  expect(keys.map((key) => key === keys[0])).toEqual([true, true, false]);
});

test("what mustn't happen twice is the same write in a second tab, also once the first has its answer", async () => {
  const keys: string[] = [];
  let answer = (): void => {};
  const write = (_: string, { key }: Attempt) => {
    keys.push(key);
    // Only the first send is held open, until the test answers it. Later ones succeed at once.
    return keys.length === 1 ? new Promise<void>((resolve) => (answer = resolve)) : Promise.resolve();
  };
  const openTab = () => renderHook(() => useWrite({ write, once: (text) => text })).result;
  const sent = openTab().current("refund");
  const second = openTab();
  // Both hooks share one sessionStorage here, whereas each browser tab has its own. The entries
  // are noted while the first send is open and put back after its answer, so the second tab still
  // has what it held when it was opened.
  const ofSecond = Object.entries({ ...sessionStorage });
  answer();
  await act(() => sent);
  for (const [name, text] of ofSecond) sessionStorage.setItem(name, text);
  for (let time = 0; time < 2; time++) await act(() => second.current("refund"));
  // The first press in the second tab goes out under the key of the first tab, so it can't have an
  // effect of its own. Once that has been answered, another press is a new write with a new key.
  expect(keys.map((key) => key === keys[0])).toEqual([true, true, false]);
});

test("while the server is at work on a lost write, or the session has ended, it goes out again under its key, and after a refusal under a new one", async () => {
  const keys: string[] = [];
  const busy = { title: "A request is outstanding for this key" };
  // The first four answers leave open whether the write has happened or only ask for a new
  // sign-in, so the key is kept through them. From the fifth call on the list is empty and the
  // plain refusal is given.
  const answers = [
    { status: 504 },
    { status: 401 },
    { status: 409, data: busy },
    { status: 409, data: { code: "request_in_progress" } },
  ];
  const refused = { status: 409, data: { code: "sold_out" } };
  const told: unknown[] = [];
  const { result } = renderHook(() =>
    useWrite({
      failure: { 409: "Not paid" },
      write(_: string, { key }) {
        keys.push(key);
        return Promise.reject(Object.assign(new Error("No"), { response: answers.shift() ?? refused }));
      },
    }),
  );
  const pay = () => result.current("pay").catch((failure: unknown) => void told.push(claimFailure(failure)));
  for (let time = 0; time < 6; time++) await act(pay);
  // The fifth call still carries the old key, since it can't know yet that it will be refused.
  // That refusal settles the write, and the sixth starts with a new one. A 409 that only means
  // "still at work" therefore mustn't be told in the screen's words for a 409.
  expect(keys.map((key) => key === keys[0])).toEqual([true, true, true, true, true, false]);
  const unclear = expect.stringContaining("may have been saved");
  expect(told).toEqual([unclear, expect.stringMatching(/session/), unclear, unclear, "Not paid", "Not paid"]);
});

test("a screen's words for a refusal go before the general ones", async () => {
  const failure = { NOTE_LOCKED: "Locked", 502: "The email didn't go out", otherwise: "Not added" };
  function Page() {
    const { save } = useNotes({ failure });
    return <button onClick={() => save.start(BLANK)}>Add</button>;
  }
  show(<Page />);
  const said = [];
  for (const [status, body] of [
    [409, { code: "NOTE_LOCKED" }],
    [502, {}],
    [400, {}],
    [400, { message: "No room" }],
  ] as const) {
    faults.push(refusal(status, body));
    await press("Add");
    // Waits for exactly one toast, which is why each round closes its own before the next begins.
    await waitFor(() => expect(toasts()).toHaveLength(1));
    said.push(...toasts());
    for (const { id } of shownToasts()) closeToast(id);
  }
  // A code is looked up first, then the status, then the general entry. The last answer matches
  // neither a code nor a status, but it brings a sentence of its own, and that goes before "Not
  // added".
  expect(said).toEqual(["Locked", "The email didn't go out", "Not added", "No room"]);
});

test("without a connection that is said, not the screen's words for the unexpected", async () => {
  vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const write = () => apiClient.post("notes");
  // These words would fit any failure, so the expected sentence can appear only if the lack of a
  // connection is decided before the screen is asked.
  const { result } = renderHook(() => useWrite({ write, failure: () => "That didn't work" }));
  expect(await act(() => result.current().catch(claimFailure))).toMatch("We couldn't reach the server");
});

test("a conflict outside a form shows their version and offers one's own change on top of it", async () => {
  const queryKey = ["event", "7", "first"];
  function Page() {
    const { save } = useNotes();
    // With skipToken the query never reads anything by itself. It shows what is put into the cache
    // under this key, and falls back to the server's row until then.
    const { data = notes[0]! } = useQuery<Note>({ queryKey, queryFn: skipToken });
    const { conflict, hold } = useConflict(Note, queryKey);
    // Keeping one's change calls this function again with their copy. The second request therefore
    // has their text and their version 2, and the server accepts it as version 3. Should that be
    // refused as well, the same path asks once more.
    const rename = (note: Note): unknown =>
      save({ ...note, title: "Gates" }).catch((failure) =>
        hold(failure, (theirs) => ({ keepMine: () => rename(theirs) })),
      );
    return (
      <>
        <p>{data.body}</p>
        <button onClick={() => rename({ ...data, version: 1 })}>Rename</button>
        {conflict && <ConflictChoice conflict={conflict} />}
      </>
    );
  }
  Object.assign(notes[0]!, { body: "At eight", version: 2 });
  show(<Page />);
  await press("Rename");
  await screen.findByText("At eight");
  await press("Keep my changes");
  await waitFor(() => expect(notes).toMatchObject([{ title: "Gates", body: "At eight", version: 3 }]));
  expect([screen.queryByRole("alert"), toasts()]).toEqual([null, ["Note saved"]]);
});

test("what the desktop application's assistant changes waits for the user's approval", async () => {
  function Page() {
    const { save } = useNotes();
    return <button onClick={() => save.start({ ...BLANK, title: "Gates" })}>Add</button>;
  }
  show(<Page />);
  // The first answer refuses and the second approves, so two presses of one button cover both.
  const mayChange = vi.fn<() => Promise<boolean>>().mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  window.__ksMayChange = mayChange;
  onTestFinished(() => void delete window.__ksMayChange);
  await press("Add");
  // The approval is waited for until it has settled. Otherwise the count of zero would hold merely
  // because the answer hadn't arrived yet.
  await waitFor(() => expect(mayChange.mock.settledResults).toHaveLength(1));
  expect([writes, toasts()]).toEqual([0, []]);
  await press("Add");
  await waitFor(() => expect(writes).toBe(1));
});

describe("fields", () => {
  const onSubmit = vi.fn<(values: object) => void>();
  // The mock is shared by the whole group, so the calls of the previous test are dropped before
  // the next form is shown.
  const showForm = (initialValues: object, children: ReactNode) => {
    onSubmit.mockClear();
    show(
      <Form initialValues={initialValues} onSubmit={(values) => onSubmit(values)}>
        {children}
        <SubmitButton>Go</SubmitButton>
      </Form>,
    );
  };
  const money = (currency: string) => <MoneyField name="x" label="X" currency={currency} />;

  // An outcome that is a text is the message of a refusal; anything else is the value that is
  // submitted. Money becomes whole units of the smallest coin: "12,5" gives 1250 in pounds and
  // "1.5" gives 1500 in dinars, which have three decimals. A comma before three digits separates
  // thousands, but "1.000" is refused where a whole number is wanted, since it could be read
  // either way.
  test.each<[ReactNode, string, number | null | string]>([
    [money("GBP"), "12,5", 1250],
    [money("JPY"), "１２００", 1200],
    [money("KWD"), "1.5", 1500],
    [money("GBP"), " ", null],
    [money("JPY"), "12.50", "Enter an amount, such as 1250."],
    [money("GBP"), "-1", "Enter an amount, such as 12.50."],
    [<NumberField key="" name="x" label="X" required />, "0", 0],
    [<NumberField key="" name="x" label="X" />, "1,000", 1000],
    [<NumberField key="" name="x" label="X" />, "1.000", "Enter a whole number."],
    [<NumberField key="" name="x" label="X" decimals={1} />, "2,5", 2.5],
    [<NumberField key="" name="x" label="X" max={10} />, "11", "Enter a number of at most 10."],
  ])("figure %#: a typed text is a number or says why not", async (field, typed, outcome) => {
    showForm({ x: 7 }, field);
    await type("X", typed);
    await submit();
    const isRefused = typeof outcome === "string";
    if (isRefused) await screen.findByText(outcome);
    // What was typed stays in the box as it was typed, whether it was understood or not. The
    // record starts with 7, so an old value that slipped through would be noticed.
    expect([input("X").value, onSubmit.mock.calls]).toEqual([typed, isRefused ? [] : [[{ x: outcome }]]]);
  });

  test("what a Japanese keyboard still puts together is tidied once it is whole", () => {
    showForm({ x: "" }, <TextField name="x" label="X" clean={(typed) => typed.normalize("NFKC")} />);
    fireEvent.compositionStart(input("X"));
    // During a composition the text still belongs to the keyboard, and changing it then could
    // break the word that is being put together. The digits stay wide until the composition ends
    // and turn into plain ones after that.
    fireEvent.input(input("X"), { target: { value: "１２" }, isComposing: true });
    expect(input("X").value).toBe("１２");
    fireEvent.compositionEnd(input("X"));
    expect(input("X").value).toBe("12");
  });

  test.each<[ReactNode, string, string, string | undefined]>([
    [<FigureTextField key="" name="x" label="X" />, "1,500", "1500", undefined],
    [<FigureTextField key="" name="x" label="X" decimals={2} />, "2,50", "2.5", undefined],
    [<FigureTextField key="" name="x" label="X" />, "-5", "NaN", "Enter a whole number."],
    [<FigureTextField key="" name="x" label="X" currency="GBP" />, "£1,250.50", "1250.5", undefined],
    [<FigureTextField key="" name="x" label="X" currency="GBP" />, "10k", "NaN", "Enter an amount, such as 12.50."],
  ])("figure %# for a record of texts", async (field, typed, text, refusal) => {
    showForm({ x: "7.5" }, field);
    // The starting value may be shown with one or two decimals, since the fields in the table
    // differ in how many they use.
    expect(input("X").value).toMatch(/^7\.50?$/);
    await type("X", typed);
    await submit();
    if (refusal) await screen.findByText(refusal);
    expect([input("X").value, onSubmit.mock.calls]).toEqual([typed, refusal ? [] : [[{ x: text }]]]);
  });

  test("a phone number is refused while what was typed isn't one, and a saved one never", async () => {
    // The saved number has one digit more than the valid one that Y ends with, and still it is
    // submitted unchanged: only what the user types is judged. Y is first refused on leaving the
    // field, then on submit, and a note in brackets after a number does no harm.
    showForm({ x: "+4477009001234", y: "" }, [
      <PhoneField key="x" name="x" label="X" />,
      <PhoneField key="y" name="y" label="Y" required />,
    ]);
    await screen.findByRole("textbox", { name: "Y" });
    const refusal = "Enter one phone number, and choose its country.";
    await type("Y", "07700 900123 ext 4");
    fireEvent.blur(input("Y"));
    await screen.findByText(refusal);
    await type("Y", "ask at the door");
    await submit();
    await screen.findByText(refusal);
    expect([input("Y").value, onSubmit.mock.calls]).toEqual(["ask at the door", []]);
    await type("Y", "07700 900123 (mobile)");
    await submit();
    await waitFor(() => expect(onSubmit).toHaveBeenCalledWith({ x: "+4477009001234", y: "+447700900123" }));
  });

  test("a figure with steps goes up and down, and never below nothing", async () => {
    function Price() {
      const [price, setPrice] = useState("0.2");
      return <FigureInput aria-label="Price" decimals={2} step={0.1} value={price} onChange={setPrice} />;
    }
    show(<Price />);
    await user.click(screen.getByRole("button", { name: "Increase" }));
    // In floating point, 0.2 plus 0.1 is 0.30000000000000004, so the sum has to be rounded to the
    // field's decimals. Three steps down from 0.3 lead to 0, and the fourth must stay there.
    expect(input("Price").value).toBe("0.3");
    await user.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}");
    expect(input("Price").value).toBe("0");
  });

  test("a field whose change sets other values keeps its own", async () => {
    function Name() {
      const form = useForm<{ slug: string }>();
      // The patch happens while the name's own change is being handled. If it started from the
      // values before that change, it would put the empty name back.
      return <TextField name="name" label="Name" onChange={(name) => form.patch({ slug: name.toLowerCase() })} />;
    }
    showForm({ name: "", slug: "" }, <Name />);
    await type("Name", "Doors");
    await submit();
    expect(onSubmit.mock.calls).toEqual([[{ name: "Doors", slug: "doors" }]]);
  });

  test("two values that change together are checked as they are together", async () => {
    function Days() {
      const { values, patch } = useForm<{ first: string; last: string }>();
      return (
        <>
          <TextField name="last" label="Last" check={(last) => last < values.first && "Too early"} />
          <button type="button" onClick={() => patch({ first: "1", last: "1" })}>
            Earlier
          </button>
        </>
      );
    }
    showForm({ first: "2", last: "2" }, <Days />);
    // The field is visited first, so that it is one whose check may speak up. The patch then sets
    // both days to "1". Checked against the old first day, "2", the new last day would be too
    // early for a moment and the message could stay.
    await user.click(await screen.findByLabelText("Last"));
    await press("Earlier");
    await act(async () => {});
    expect(input("Last").value).toBe("1");
    expect(screen.queryByText("Too early")).toBeNull();
  });

  test("a click in the very moment that a save ends isn't lost", async () => {
    function HastySwitch() {
      const { isSubmitting } = useForm();
      const wasSubmitting = useRef(false);
      useLayoutEffect(() => {
        // The microtask runs right after the render in which the form stopped submitting, earlier
        // than a real click could come. The switch has to accept it although it was locked an
        // instant before. The first save carries true, this click turns it off, and the second
        // save carries false.
        if (wasSubmitting.current && !isSubmitting) queueMicrotask(() => input("Open").click());
        wasSubmitting.current = isSubmitting;
      }, [isSubmitting]);
      return <ToggleField name="isOpen" label="Open" />;
    }
    showForm({ isOpen: false }, <HastySwitch />);
    await user.click(input("Open"));
    await press("Go");
    await waitFor(() => expect(onSubmit).toHaveBeenCalledOnce());
    await press("Go");
    await waitFor(() => expect(onSubmit.mock.calls).toEqual([[{ isOpen: true }], [{ isOpen: false }]]));
  });

  test("a double click on a step's button doesn't submit the next step", async () => {
    const send = vi.fn();
    function Steps() {
      const [isLast, setLast] = useState(false);
      function submitStep(_: object, { keepEditing }: { keepEditing: () => void }) {
        if (isLast) return send();
        // Tells the form that this submit was a step and not the end, so it goes on accepting
        // input for the next one.
        keepEditing();
        return setLast(true);
      }
      return (
        <Form initialValues={{}} onSubmit={submitStep}>
          <SubmitButton>{isLast ? "Send" : "Next"}</SubmitButton>
        </Form>
      );
    }
    show(<Steps />);
    // The detail of a click event is its place in a row of quick clicks. The 2 below marks the
    // second half of a double click, which lands on the same button after it has turned into
    // "Send". It must do nothing, and only the separate press sends.
    fireEvent.click(screen.getByRole("button", { name: "Next" }), { detail: 1 });
    fireEvent.click(await screen.findByRole("button", { name: "Send" }), { detail: 2 });
    await press("Send");
    await waitFor(() => expect(send).toHaveBeenCalled());
    expect(send).toHaveBeenCalledOnce();
  });

  test("a double click on the button of a form that stays open submits once", async () => {
    showForm({}, null);
    fireEvent.click(screen.getByRole("button", { name: "Go" }), { detail: 1 });
    await waitFor(() => expect(onSubmit).toHaveBeenCalledOnce());
    // Lets the first save come to its end. The next click is then refused because it is the second
    // of a double click and not because the form is still busy. Counted, it would make three calls
    // in the end instead of two.
    await act(async () => {});
    fireEvent.click(screen.getByRole("button", { name: "Go" }), { detail: 2 });
    await press("Go");
    await waitFor(() => expect(onSubmit).toHaveBeenCalledTimes(2));
  });

  test("rows are checked one by one, and a field that is out of view isn't", async () => {
    showForm(
      { rows: [{ name: "One" }], ends: false, endsOn: "" },
      <>
        <RowsField name="rows" newRow={{ name: "" }} addLabel="Add row">
          {(at, _, index) => <TextField name={`${at}.name`} label={`Name ${index}`} required="Name it" />}
        </RowsField>
        <ToggleField name="ends" label="Ends">
          <DateField name="endsOn" label="Ends on" required />
        </ToggleField>
      </>,
    );
    // The new row takes the focus, so the user can type at once. Its empty name stops the submit,
    // whereas the required date doesn't: its switch is off and the field isn't shown.
    await press("Add row");
    expect(document.activeElement).toBe(input("Name 1"));
    await submit();
    await screen.findByText("Name it");
    expect(document.activeElement).toBe(input("Name 1"));
    await type("Name 1", "Two");
    // The button counts rows from one, while the labels here use the index from zero. Row 1 is
    // thus "One", and what was typed in "Name 1" has to move up with its row.
    await press("Remove row 1");
    await submit();
    expect(onSubmit.mock.calls).toEqual([[{ rows: [{ name: "Two" }], ends: false, endsOn: "" }]]);
  });
});

/*
 * Tests how page changes are saved, refused, held back and tried again, from the hook down to the
 * records of the local API. Editor hands its two write functions out through `save` and `add`,
 * Status shows what useSaveStatus tells, and `open` mounts both inside the provider that asks
 * about conflicts. The writes and `version` live outside the components, so they are set back for
 * each test. A test plans its failures with failNext before the save that is to meet them.
 */
import { act, screen, waitFor } from "@testing-library/react";
import { useEffect } from "react";
import { beforeEach, expect, test } from "vitest";
import { shownToasts } from "@/kit/popups/toast";
import { FETCH_SESSION_SUCCESS } from "@/kernel/session/session-actions";
import { appStore } from "@/kernel/store/store";
import { showPiece } from "@/test/piece";
import { press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { pages } from "../../../local-api/websites/records.ts";
import { SitePage } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";
import { ConflictChoiceProvider, useConflictChoice } from "./ConflictChoiceProvider";
import { dropWrites, siteWrites, type RecordChange } from "./site-writes";
import { clearFailedWrites, useSaveStatus } from "./useSaveStatus";
import { useSiteWrite } from "./useSiteWrite";
import { versionedWrite } from "./versioned-write";

const PAGE = "103";
/**
 * Plays the cached version: versionedWrite reads it, and each answer to an update moves it on.
 */
let version: number | null = 1;
let save: (changes: RecordChange["changes"]) => Promise<unknown>;
let add: (title: string) => Promise<unknown>;

function Editor() {
  const { askChoice } = useConflictChoice();
  const site = { brandId: "10", siteId: "1" };
  const change = useSiteWrite({
    ...site,
    kind: "pages",
    scope: "pages",
    write: ({ id, changes }: RecordChange, attempt) =>
      versionedWrite({
        subject: "page",
        of: SitePage,
        readCachedVersion: () => version,
        write: async (expected_version, copy) => {
          // Taking nav_label from the copy lets "Keep my version" end with my title beside the
          // colleague's label.
          const body = { ...changes, nav_label: copy?.navLabel, expected_version };
          const page = await WebsiteBuilderService.updatePage("10", "1", id, body, attempt);
          version = page.lockVersion;
        },
        applyServerRecord: () => {},
        askChoice,
      }),
  });
  const create = useSiteWrite({
    ...site,
    kind: "pages",
    write: (title: string, attempt) => WebsiteBuilderService.createPage("10", "1", { title }, attempt),
  });
  // Runs after each render, so the tests call the latest functions from outside React.
  useEffect(() => {
    save = (changes) => change({ id: PAGE, changes });
    add = create;
  });
  return null;
}

function Status() {
  const { status, canRetry, retry } = useSaveStatus("1");
  return (
    <>
      <output>{status}</output>
      {canRetry && <button onClick={retry}>Retry</button>}
    </>
  );
}

async function open() {
  version = 1;
  const piece = await showPiece(
    <ConflictChoiceProvider>
      <Editor />
      <Status />
    </ConflictChoiceProvider>,
    { catalogues: ["websiteBuilder"] },
  );
  return { ...piece, page: () => pages(piece.world).find(PAGE)! };
}
const expectStatus = (status: string) => waitFor(() => expect(screen.getByRole("status").textContent).toBe(status));

// The list of writes outlasts an unmount, so one test's failed writes would otherwise show up in
// the next.
beforeEach(() => act(() => dropWrites(() => true)));

test.each([
  ["Keep my version", { title: "Mine", nav_label: "Theirs" }, "saved"],
  ["Reload their version", { title: "Theirs" }, "saved"],
  ["Close", { title: "Theirs" }, "failed"],
])("after a colleague's change, '%s' decides", async (choice, expected, status) => {
  const { page } = await open();
  // This save takes the version from 1 to 2, so the colleague's 7 makes the next one a conflict.
  await save({ slug: "visit" });
  Object.assign(page(), { title: "Theirs", nav_label: "Theirs", lock_version: 7 });
  // It can't be awaited yet, as it waits for the dialog. The catch takes up the failure that
  // "Close" leads to.
  const outcome = save({ title: "Mine" }).catch((failure: unknown) => failure);
  await press(choice);
  await outcome;
  expect(page()).toMatchObject(expected);
  await expectStatus(status);
  // This holds for "Close" too: the write counts as failed, but the user has held it back, so it
  // isn't offered again.
  expect(screen.queryByRole("button", { name: "Retry" })).toBeNull();
  expect(shownToasts()).toEqual([]);
  act(() => clearFailedWrites("1", "pages"));
  await expectStatus("saved");
});

test("a change to a page that a colleague has deleted isn't offered again", async () => {
  const { world } = await open();
  pages(world).remove(PAGE);
  await save({ title: "Late" }).catch(() => {});
  expect(siteWrites()).toEqual([]);
});

test("a text whose answer was lost is saved, and says so", async () => {
  const { page, failNext } = await open();
  // The change is carried out and only its answer is lost. Version 2 at the end shows that it was
  // counted once.
  failNext("PATCH", { status: 0, isCarriedOut: true });
  await save({ title: "On the train" });
  await expectStatus("saved");
  expect(page()).toMatchObject({ title: "On the train", lock_version: 2 });
});

test("a page whose answer was lost is added once, however often it is tried", async () => {
  const { world, failNext } = await open();
  const added = () => pages(world).all(({ title }) => title === "Press");
  // Four lost answers cover the first try and the first Retry, and the second Retry gets through.
  // The page was already made the first time, so the server has to know the repeated request by
  // its key to keep a single "Press".
  failNext("POST /api/brands/10/sites/1/pages", { status: 0, isCarriedOut: true, times: 4 });
  await add("Press").catch(() => {});
  await expectStatus("failed");
  await press("Retry");
  await expectStatus("failed");
  await press("Retry");
  await expectStatus("saved");
  expect(added()).toHaveLength(1);
});

test("trying an old save again puts nothing over what was saved since", async () => {
  const { page, failNext } = await open();
  failNext("PATCH", { status: 503 });
  await save({ title: "Old", seo: { title: "Old", description: "Kept" } }).catch(() => {});
  await save({ title: "New", seo: { title: "New" } });
  await expectStatus("failed");
  // What is left to try is only the description: finishWrite has taken out the title and the inner
  // `seo.title`, since the newer save holds both.
  await press("Retry");
  await expectStatus("saved");
  expect(page()).toMatchObject({ title: "New", seo: { title: "New", description: "Kept" } });
});

test("a text whose first save may have got through can be put back after another", async () => {
  const { page, failNext } = await open();
  failNext("PATCH", { status: 0, isCarriedOut: true, times: 2 });
  await save({ title: "One" }).catch(() => {});
  version = null;
  // Once "Two" is saved, finishWrite removes the failed "One". The last save then finds no failed
  // twin whose key it would take over, and with that key the server could take it for the request
  // it has already carried out.
  await save({ title: "Two" });
  await save({ title: "One" });
  expect(page().title).toBe("One");
});

test("a text that was changed once the session had ended is offered again after the sign-in", async () => {
  const { failNext } = await open();
  failNext("PATCH", { status: 401 });
  await save({ title: "After lunch" }).catch(() => {});
  await screen.findByRole("button", { name: "Retry" });
});

test("whoever signs in instead isn't offered what somebody else couldn't save", async () => {
  const signIn = (data = USERS.owner) => act(() => void appStore.dispatch(FETCH_SESSION_SUCCESS({ data })));
  const { failNext } = await open();
  signIn();
  failNext("PATCH", { status: 401 });
  await save({ title: "After lunch" }).catch(() => {});
  // The same user comes back, so the failed write stays. Only another user's sign-in empties the
  // list.
  signIn();
  await expectStatus("failed");
  signIn(USERS.admin);
  expect(siteWrites()).toEqual([]);
});

test("what was cut off from the network is saved once it is back", async () => {
  const { page, failNext } = await open();
  failNext("PATCH", { status: 0, times: 2 });
  await save({ title: "On the train" }).catch(() => {});
  await expectStatus("failed");
  // No button is pressed here: the browser's "online" event alone has to set off the new try.
  act(() => void dispatchEvent(new Event("online")));
  await expectStatus("saved");
  expect(page().title).toBe("On the train");
});

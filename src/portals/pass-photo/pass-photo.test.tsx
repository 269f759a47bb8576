/*
 * Checks the photo link from both ends: on the screen, with uploads that succeed, fail or get no
 * answer, and on the local server, where changes to the pass decide whether its link still opens.
 * The tests share pass 22 and the "demo" token that leads to it.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { chooseFile, openScreen } from "@/test/screen";
import { passes } from "../../../local-api/people/passes.ts";
import { signIn } from "../../../local-api/test-client.ts";

test("a photo that is too small is kept with a warning, and one that fails leaves the page usable", async () => {
  const { world, failNext } = await openScreen("/pass-photo/demo", { as: "visitor" });
  await screen.findByRole("heading", { name: "Add your photo, Duncan" });
  await chooseFile("small.png", "x");
  await screen.findByText(/it is small and may print badly/);
  await screen.findByText("Choose another photo");
  const { photo_url } = passes(world).find("22")!;
  // The warning doesn't mean a refusal: the small photo is stored, and its address is kept here to
  // compare with after the failed upload.
  expect(photo_url).toBeTruthy();

  failNext("/photo", { status: 500 });
  await chooseFile("large.png", "x".repeat(30_000));
  await screen.findByRole("alert");
  expect(passes(world).find("22")!.photo_url).toBe(photo_url);
  // Status 0 is no HTTP answer at all, so the visitor can't know whether the photo arrived. That
  // is why other words are expected than after a plain error.
  failNext("/photo", { status: 0 });
  await chooseFile("large.png", "x".repeat(30_000));
  await screen.findByText(/Try again to be sure: it counts only once/);
  // The same file once more, now without a failure: the thanks appear and the alert has to be
  // gone.
  await chooseFile("large.png", "x".repeat(30_000));
  await screen.findByText("Thank you. Your photo is added.");
  expect(screen.queryByRole("alert")).toBeNull();
});

test("a link goes on working when a name is put right or a decline undone, and not once the pass is somebody else's", async () => {
  const { patch, post, get } = signIn();
  // The first name stays the one that the page greets, so this counts as a correction. The later
  // change to a wholly different name makes the link answer 410.
  await patch("event/101/passes/22", { person_name: "Duncan Ree" });
  for (const step of ["decline", "restore"]) await post(`event/101/passes/22/${step}`);
  expect(await get("links/pass-photo/demo")).toMatchObject({ status: 200 });
  await patch("event/101/passes/22", { person_name: "Leo Finch" });
  expect(await get("links/pass-photo/demo")).toMatchObject({ status: 410 });
});

test("a link that was turned off says that it doesn't work", async () => {
  await openScreen("/pass-photo/stopped", { as: "visitor" });
  await screen.findByText("This link doesn't work");
});

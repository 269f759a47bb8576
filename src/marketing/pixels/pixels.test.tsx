/*
 * Runs the brand details screen and the local API together, so that each test follows a pixel from
 * the form to the seeded data and back to the list. Steps within a test build on each other: a key
 * refused as a duplicate must have been imported earlier in the same test. One test skips the
 * screen and posts straight to the API, which has to hold its rules without the form's help.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { installMeta } from "../../../local-api/outside/meta-client.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";

const SNIPPET = "Paste the pixel code from your ad network";

test("a pasted pixel is listed, refused a second time, and removed", async () => {
  const { failNext } = await openScreen("/brand/10/details");
  await press("Tracking Pixels");
  // Fills and submits in one go, without waiting for the outcome; the caller awaits the message it
  // expects.
  const paste = async (code: string) => {
    await fill({ [SNIPPET]: code });
    await press("Import pixel");
  };
  await press("Import pixel");
  await screen.findByText("Required");
  await paste("<script>fbq('init', '1')</script>");
  await screen.findByText(/Meta pixels have their own card/);

  // The next read of the pixels answers 403, yet the import that follows must still report success
  // and list its key.
  failNext("GET /api/organizations/10/pixels", { status: 403 });
  await paste("<script>spdt('conf', { key: 'ab12' })</script>");
  await screen.findByText("Pixel imported successfully");
  await screen.findByText("ab12");
  // Differs from the stored key only in case and still counts as the same pixel.
  await paste("<script>spdt('conf', { key: 'AB12' })</script>");
  await screen.findByText("This pixel has already been imported.");
  // A new key is refused for another reason than a repeated one: the brand already has its Spotify
  // pixel.
  await paste("<script>spdt('conf', { key: 'cd34' })</script>");
  await screen.findByText(/only one Spotify pixel/);

  await press("Remove Pixel: ab12");
  // The search is limited to the dialog, so the press confirms the removal instead of reaching for
  // the list's button again.
  await press("Remove Pixel", await findDialog());
  await screen.findByText("No Spotify pixels yet");
});

test("a brand without a record of pixels can be given one", async () => {
  const { sent } = await openScreen("/brand/10/details", {
    // Set up before the screen opens, so that the very first read already answers with null.
    before: ({ answerWith }) => answerWith("GET /api/organizations/10/pixels", { data: null }),
  });
  await press("Tracking Pixels");
  // The null answer must have been asked for before the import starts, or the test could pass
  // without meeting that case.
  await waitFor(() => expect(sent("GET /api/organizations/10/pixels")).toHaveLength(1));
  await fill({ [SNIPPET]: "<script>spdt('conf', { key: 'ab12' })</script>" });
  await press("Import pixel");
  await screen.findByText("Pixel imported successfully");
  expect(screen.queryByText("This section didn't load")).toBeNull();
});

test.each(["tiktok", "facebook", "unknown"])("the server refuses a foreign host sent as %s", async (platform) => {
  // Only the platform changes between runs; the script with its foreign host stays the same and
  // must give 422 under a known and an unknown name alike.
  const data = { platform, pixel_id: "1", pixel_code: "<script src='//evil.example/x.js'>ttq.load('1')</script>" };
  expect((await signIn(USERS.owner).post("organizations/10/pixels", { data })).status).toBe(422);
});

test("Meta pixels are imported from every page of accounts, and a second import keeps their tokens", async () => {
  installMeta();
  const { world, user } = await openScreen("/brand/10/details");
  await press("Meta Pixels");
  await press("Import Meta Pixel");
  const dialog = within(await findDialog());
  await dialog.findByText(/We couldn't load your pixels: You don't have access/);
  await dialog.findByText("owned by Mara");
  await user.click(await dialog.findByRole("checkbox", { name: /^Tour/ }));
  await fill({ "Access Token": "secret" });
  await press("Import");
  await screen.findByText("With an access token");
  // The first dialog has to be gone before the next import, or the following steps could find its
  // controls.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await press("Import Meta Pixel");
  await press("Create New Pixel");
  await user.click(await screen.findByRole("checkbox", { name: /^The Kestrune/ }));
  await press("Import");
  await screen.findByText("No access token");
  // An array matches only at equal length, so this also proves that the second import added one
  // pixel and neither dropped nor doubled the first.
  expect(world.brands.find("10")?.pixels).toMatchObject([
    { pixelId: "7003001", hasAccessToken: true },
    { pixelId: "7002001", hasAccessToken: false },
  ]);
});

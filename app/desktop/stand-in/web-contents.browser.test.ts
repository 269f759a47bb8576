/*
 * Drives pages through WebContents and reads the effect back through Playwright's hold on the same
 * page. The tests cover input and its order, the visibility that a page is told, and captured
 * pictures. Input is sent without an answer, so the tests wait for its effect in the page.
 */
import { expect, test } from "vitest";
import { PLAIN_PAGES, startShell, until } from "../test-shell";

test("input events reach a page as a user's do, also in a tab behind another", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const { contents, page } = await shell.tab();
  await shell.openTab();

  const field = await page.getByLabel("Name").boundingBox();
  const at = { x: (field?.x ?? 0) + 5, y: (field?.y ?? 0) + 5 };
  // A negative deltaY scrolls down, so -300 ends at a scrollY of 300.
  contents.sendInputEvent({ type: "mouseWheel", ...at, deltaY: -300 });
  await page.waitForFunction(() => scrollY === 300);
  // The field was measured at the top, so the click below needs the page back there.
  await contents.executeJavaScript("scrollTo(0, 0)");

  for (const type of ["mouseDown", "mouseUp"] as const) contents.sendInputEvent({ type, ...at, clickCount: 1 });
  for (const keyCode of "old") contents.sendInputEvent({ type: "char", keyCode });
  for (const type of ["keyDown", "keyUp"] as const)
    contents.sendInputEvent({ type, keyCode: "a", modifiers: ["control"] });
  // Control and A have selected "old", so the first character replaces it. The loop goes by code
  // points, which keeps the emoji in one event. Backspace then takes the "x" away and the return
  // key submits the form.
  for (const keyCode of "Zoë 😀x") contents.sendInputEvent({ type: "char", keyCode });
  for (const type of ["keyDown", "keyUp"] as const) contents.sendInputEvent({ type, keyCode: "Backspace" });
  contents.sendInputEvent({ type: "char", keyCode: "\r" });
  await page.waitForURL(({ searchParams }) => searchParams.has("name"));
  expect(new URL(page.url()).searchParams.get("name")).toBe("Zoë 😀");
});

test("a tab behind another is hidden, also once it is loaded anew", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const { page } = await shell.tab();
  await shell.openTab();
  await page.waitForFunction(() => document.hidden);
  // The new document has lost what the old one was told, so the page must be told again that it is
  // hidden.
  await page.reload();
  await page.waitForFunction(() => document.visibilityState === "hidden");
  shell.chooseFromMenu("Close Tab");
  await until(async () => expect(await page.evaluate(() => document.visibilityState)).toBe("visible"));
});

test("a picture of a page can be made smaller and still shows the page", async () => {
  const { contents, page } = await (await startShell({ pages: PLAIN_PAGES })).tab();
  await contents.executeJavaScript("document.body.style.background = 'linear-gradient(to right, red 50%, blue 50%)'");
  const picture = await contents.capturePage();
  expect(picture.getSize()).toEqual({ width: 1440, height: 860 });

  const corners = await page.evaluate(
    async (url) => {
      const image = await createImageBitmap(await (await fetch(url)).blob());
      const canvas = new OffscreenCanvas(image.width, image.height).getContext("2d");
      canvas?.drawImage(image, 0, 0);
      // At half size the colours meet at 360, so 20 lies in the red and 700 in the blue, and the
      // height of 860 becomes 430.
      return [image.height, ...[20, 700].map((x) => canvas?.getImageData(x, 400, 1, 1).data.join())];
    },
    picture.resize({ width: 720 }).toDataURL(),
  );
  expect(corners).toEqual([430, "255,0,0,255", "0,0,255,255"]);
});

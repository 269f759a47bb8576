/*
 * Runs the pages, the API and the files on separate origins and walks through work that crosses
 * between them. The dashboard's usual server acts as the API, a second one serves the pages with a
 * config that points to the other two, and a tiny HTTP server stands in for the file host.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { expect, onTestFinished, test } from "vitest";
import { start } from "../local-api/server.ts";
import { press, signInThroughForm, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("pages, API and files each on a host of their own: one signs in, prints the report, adds a tour and gets a file", async () => {
  // It shows pictures and lets no page read them.
  const files = createServer((_request, response) => response.end("a file")).listen(0, "127.0.0.1");
  const api = dashboard.server.url.replace("127.0.0.1", "localhost");
  // Port 0 lets the system pick a free port, which address() can tell once the server is
  // listening.
  await new Promise((listening) => files.once("listening", listening));
  const cdn = `http://localhost:${(files.address() as AddressInfo).port}/`;
  const config = { API_BASE: api, CDN_URL: cdn, ASSET_URL: cdn };
  const pages = await start({ pages: process.env.PAGES_DIR, config });
  // Runs after a failure too, so neither server outlives the test.
  onTestFinished(async () => {
    files.close();
    await pages.stop();
  });

  const page = await dashboard.open("/signin");
  await page.goto(`${pages.url}/event/101/performance`);
  await signInThroughForm(page);
  await press(page, "Print report");
  await Promise.all([page.waitForEvent("download"), press(page, "Download PDF")]);

  await page.goto(`${pages.url}/tours/new`);
  await page.getByLabel("Tour Name").fill("Elsewhere");
  await press(page, "Create Tour");
  await page.getByRole("link", { name: "Elsewhere" }).waitFor();

  await page.goto(`${pages.url}/event/101/marketing-assets`);
  const [opened] = await Promise.all([
    page.waitForEvent("popup"),
    page
      .getByRole("button", { name: /^Download/ })
      .first()
      .click(),
  ]);
  // The file has to come from the file host's address in the config, not from the pages' own.
  expect(opened.url()).toContain(cdn);
  expect(dashboard.problems).toEqual([]);
});

/*
 * Checks that one company stays the same in the lists where it can stand: outside teams,
 * exhibitors and hire suppliers. The first test corrects facts in one list and reads them in
 * others; the second asks for a page for an exhibitor that is a team already.
 */
import { expect, test } from "vitest";
import { HIRE_SUPPLIER, hireSuppliers } from "../../artists/hire/records.ts";
import { exhibitors } from "../../site/exhibitors.ts";
import { signIn } from "../../test-client.ts";
import { amend } from "../../workspace/collection.ts";
import { organisations } from "../organisations.ts";
import { passes } from "../passes.ts";
import { workingLinkTo } from "./page-link.ts";

test("a company's corrected address holds in each list that had the old one, and its people's badges have its new name", async () => {
  const { world, patch } = signIn();
  const team = organisations(world).find("5")!;
  const [exhibitor, supplier] = [exhibitors(world).find("7")!, hireSuppliers(world).find("1")!];
  // The supplier now belongs to team 5 but has an address of its own. That isn't the address being
  // replaced, so it must stay.
  amend(world, HIRE_SUPPLIER, supplier, { organisation_id: 5, email: "orders@fennel-audio.example" });
  await patch("event/101/exhibitors/7", { contact_email: "new@fennel-audio.example", company_name: "Fennel & Co" });
  expect(team).toMatchObject({ contact_email: "new@fennel-audio.example", name: "Fennel & Co" });
  expect(supplier.email).toBe("orders@fennel-audio.example");
  expect(passes(world).all(({ group_id }) => group_id === 5)).toMatchObject([{ organisation: "Fennel & Co" }]);
  // Now the correction starts at the team. Since the first patch its address equals the
  // exhibitor's, so the exhibitor's follows.
  await patch("event/101/organisations/5", { contact_email: "joan@fennel-audio.example" });
  expect(exhibitor.contact_email).toBe("joan@fennel-audio.example");
});

test("an exhibitor that is an outside team already has one page, whose link goes on working", async () => {
  const { world, post } = signIn();
  const company = { contact_email: "lena@tidewater.example" };
  const { data: team } = await post("event/101/organisations", { ...company, name: "Tidewater", kind: "press" });
  const sent = workingLinkTo(world, organisations(world).find(String(team.id))!);
  const { data: exhibitor } = await post("event/101/exhibitors", { ...company, company_name: "Tidewater" });
  const { data: page } = await post(`event/101/exhibitor-leads/${exhibitor.id}/page`, {});
  expect(page.url).toBe(`/${sent.id}`);
  // teamOfCompany doesn't compare kinds, so a press team counts as known and no second Tidewater
  // is entered.
  expect(organisations(world).all(({ name }) => name === "Tidewater")).toHaveLength(1);
});

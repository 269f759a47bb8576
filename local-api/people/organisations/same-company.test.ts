import { expect, test } from "vitest";
import { HIRE_SUPPLIER, hireSuppliers } from "../../artists/hire/records.ts";
import { exhibitors } from "../../site/exhibitors.ts";
import { signIn } from "../../test-client.ts";
import { amend } from "../../workspace/collection.ts";
import { organisations } from "../organisations.ts";
import { passes } from "../passes.ts";

test("a company's corrected address holds in each list that had the old one, and its people's badges have its new name", async () => {
  const { world, patch } = signIn();
  const team = organisations(world).find("5")!;
  const [exhibitor, supplier] = [exhibitors(world).find("7")!, hireSuppliers(world).find("1")!];
  amend(world, HIRE_SUPPLIER, supplier, { organisation_id: 5, email: "orders@fennel-audio.example" });
  await patch("event/101/exhibitors/7", { contact_email: "new@fennel-audio.example", company_name: "Fennel & Co" });
  expect(team).toMatchObject({ contact_email: "new@fennel-audio.example", name: "Fennel & Co" });
  expect(supplier.email).toBe("orders@fennel-audio.example");
  expect(passes(world).all(({ group_id }) => group_id === 5)).toMatchObject([{ organisation: "Fennel & Co" }]);
  await patch("event/101/organisations/5", { contact_email: "joan@fennel-audio.example" });
  expect(exhibitor.contact_email).toBe("joan@fennel-audio.example");
});

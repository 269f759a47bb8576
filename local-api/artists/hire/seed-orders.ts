/*
 * Makes one finished purchase order for each supplier of event 108 out of its hire lines and their
 * needs. Each hire line becomes an order line whose quantity comes from workOut, the same
 * reckoning that hireCounts uses, so orders and counts agree on what arrived and went back. The
 * lines give the total, and the total gives the amount of the one invoice. It adds nothing to a
 * table itself: the caller gets plain rows.
 */
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { seededDay } from "../../seed.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { workOut } from "./quantities.ts";
import { hireLines, hireSuppliers, needsOf } from "./records.ts";

/** What the festival hired: ordered, come and gone, invoiced and paid. */
export const festivalOrders = (world: World) =>
  hireSuppliers(world)
    .all(({ eventId }) => eventId === "108")
    .map((supplier, place) => {
      const own = hireLines(world).all(({ supplier_id }) => supplier_id === Number(supplier.id));
      const lines = own.map((line, index) => {
        const { quantity } = workOut(line.list, needsOf(world, line));
        const goods = { quantity, arrived: quantity, returned: quantity };
        return {
          id: index + 1,
          name: line.name,
          unit_cents: line.unit_cents!,
          hire_line_id: Number(line.id),
          ...goods,
        };
      });
      const total_cents = sum(lines, ({ quantity, unit_cents }) => quantity * unit_cents);
      // Places count from 0, so the first order is 4 with invoice 401 and PO-0001, the second 5
      // with 501 and PO-0002.
      const id = String(place + 4);
      const invoice = {
        id: Number(`${id}01`),
        filename: `${supplier.name} invoice.pdf`,
        amount_cents: total_cents,
        currency: "GBP",
        amount_source: "orin",
        match_status: "matched",
        due_date: toApiDay(seededDay(world, "108") + 7 * DAY),
        version: 1,
      };
      return {
        id,
        eventId: "108",
        po_number: `PO-${String(place + 1).padStart(4, "0")}`,
        supplier_name: supplier.name,
        supplier_email: supplier.email,
        status: "sent",
        lines,
        total_cents,
        delivery_date: supplier.delivery_at?.slice(0, 10),
        hire_list: own[0]?.list,
        invoices: [invoice],
      };
    });

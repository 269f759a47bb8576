/**
 * Derives every field of a sample order from its index, without a clock or random numbers, so a
 * longer list starts with the same rows as a shorter one.
 */
const first = ["Ada", "Bram", "Cleo", "Dev", "Elin", "Femi", "Gus", "Hana", "Ivo", "Jude", "Kofi", "Lena", "Zoë"];
const last = ["Abbott", "Brandt", "Castellanos", "Doyle", "Eze", "Fontaine", "Grant", "Holm", "Iyer", "Jansen", "Kerr"];
const tickets = ["Standing", "Balcony", "Early bird", "Front row with backstage tour"];

/** Made-up orders for the gallery; the same ones every time. */
export function exampleOrders(count: number) {
  return Array.from({ length: count }, (_, index) => {
    // The steps 7 and 5 share no factor with the 13 first and 11 last names, so a full name
    // returns only after 143 rows.
    const name = `${first[(index * 7) % first.length]} ${last[(index * 5) % last.length]}`;
    return {
      id: index + 1,
      reference: `A-${10_000 + index}`,
      name,
      email: `${name.toLowerCase().replace(" ", ".")}${(index * 37) % 997}@mail.example`,
      ticket: tickets[index % tickets.length] ?? "",
      quantity: 1 + ((index * 3) % 5),
      price: 1200 + ((index * 7919) % 9000),
      status: index % 6 === 4 ? "Refunded" : "Paid",
      active: index % 3 !== 2,
      createdAt: new Date(Date.UTC(2026, 2, 1, 9) + index * 5_400_000).toISOString(),
    };
  });
}

export type ExampleOrder = ReturnType<typeof exampleOrders>[number];

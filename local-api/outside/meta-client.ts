/** Meta's web SDK and what its user owns. It is sent to the browser as its own source, so it uses nothing around it. */
export function installMeta(): void {
  const business = { id: "900", name: "Lantern Hall Ltd" };
  const pixel = (id: string, name: string) => ({ id, name, code: `<script>fbq('init', '${id}');</script>` });
  // Keyed by request path. An empty list is a valid answer without rows, as for act_2, while a
  // path without a key, as for act_4, gets the error about access.
  const lists: Record<string, object[] | undefined> = {
    "/me/adaccounts": [
      { id: "act_1", name: "Lantern Hall Ads", currency: "GBP", owner: "900", business },
      { id: "act_2", name: "Personal account", currency: "GBP", owner: "901" },
      { id: "act_3", name: "Tokyo Tour", currency: "JPY", owner: "900", business },
      { id: "act_4", name: "Old agency account", currency: "EUR", owner: "902" },
    ],
    "/me/accounts": [
      { id: "801", name: "Lantern Hall" },
      { id: "802", name: "Lantern Hall Late" },
    ],
    "/act_1/adspixels": [pixel("7001001", "Ticket shop"), pixel("7001002", "Website"), pixel("7001003", "Membership")],
    "/act_2/adspixels": [],
    "/act_3/adspixels": [pixel("7003001", "Tour")],
  };
  const people: Record<string, object | undefined> = { "/901": { id: "901", name: "Mara" } };
  // Small enough that four ad accounts or three pixels need a second page.
  const PAGE = 2;

  function answer(address: string, body?: { name: string }): object {
    const [path = "", query] = address.split("?");
    const rows = lists[path];
    if (!rows) return people[path] ?? { error: { message: "You don't have access to this ad account." } };
    if (body) {
      // The id follows the listed ones: the path of act_1 leaves the digit 1, and three rows make
      // the next 4, so 7001004. The row joins the list, so later reads include it.
      const made = pixel(`700${path.replaceAll(/\D/g, "")}00${rows.length + 1}`, body.name);
      rows.push(made);
      return { id: made.id };
    }
    // Without a query this is Number(null), so reading starts at 0. Of four rows, the first page
    // points to after=2, and the second has no next, as 2 + 2 isn't below 4.
    const from = Number(new URLSearchParams(query).get("after"));
    const after = String(from + PAGE);
    const next = from + PAGE < rows.length ? `${path}?after=${after}` : undefined;
    return { data: rows.slice(from, from + PAGE), paging: { next, cursors: { after } } };
  }

  type Answered = (answer: object) => void;
  const FB = {
    init() {},
    login: (answered: Answered) => queueMicrotask(() => answered({ authResponse: { accessToken: "local" } })),
    // One argument after the path is a read's callback; three are a post. The microtask answers
    // after the call has returned.
    api: (path: string, ...rest: [Answered] | ["post", { name: string }, Answered]) =>
      queueMicrotask(() => (rest.length === 1 ? rest[0](answer(path)) : rest[2](answer(path, rest[1])))),
  };
  Object.assign(globalThis, { FB });
}

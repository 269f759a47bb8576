/**
 * The performers whom no set's title names, since nobody knows yet when they play. A title that is one performer's whole
 * name is about nobody else: "Low Water" doesn't name "Low".
 */
export function withoutSet<Performer extends { name: string }>(
  performers: readonly Performer[],
  sets: readonly { title: string }[],
): Performer[] {
  const names = new Set(performers.map(({ name }) => name));
  return performers.filter(
    ({ name }) => !sets.some(({ title }) => title === name || (!names.has(title) && title.includes(name))),
  );
}

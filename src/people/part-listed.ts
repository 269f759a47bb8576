interface Listed {
  name: string;
  email?: string | null;
}

const bare = (text?: string | null) => text?.trim().toLowerCase() ?? "";

/** Parts a pasted list by who is on the list already, or further up in it. Two of one name have different emails. */
export function partListed<Each>(found: Each[], listed: Each[], about: (each: Each) => Listed) {
  const all = listed.map(about);
  const fresh: Each[] = [];
  const known: Each[] = [];
  for (const each of found) {
    const { name, email } = about(each);
    const isKnown = all.some(
      (other) =>
        bare(other.name) === bare(name) && (!bare(email) || !bare(other.email) || bare(other.email) === bare(email)),
    );
    (isKnown ? known : fresh).push(each);
    all.push({ name, email });
  }
  return { fresh, known };
}

const TOPICS = ["accessibility", "design", "folk", "lighting", "music", "night life", "sound", "venues"];

const PATTERN =
  /^(?<name>[\p{L}'-]+(?: [\p{L}'-]+){1,3}) is (?:the |an? )?(?<headline>.+?)(?: at (?<company>[^.,]+))?[.,]/u;

/** What Orin finds of a speaker in a short text about them, or in the address of a page with their name. */
export function readSpeaker({ url = "", text = "" }: { url?: string; text?: string }) {
  const found = PATTERN.exec(text.trim())?.groups;
  if (found) {
    const topics = TOPICS.filter((topic) => text.toLowerCase().includes(topic));
    const { name: speaker_name, headline, company = "" } = found;
    return { data: { speaker_name, headline, company, speaker_bio: text.trim(), topics } };
  }
  const [, name] = /\/(?:in|people|speakers)\/([a-z]+(?:-[a-z]+)+)/i.exec(url) ?? [];
  if (!name) return { message: url ? "That page says nothing about a speaker." : null };
  const speaker_name = name.replaceAll("-", " ").replaceAll(/\b[a-z]/g, (letter) => letter.toUpperCase());
  return { data: { speaker_name, links: { [url.includes("linkedin") ? "linkedin" : "website"]: url } } };
}

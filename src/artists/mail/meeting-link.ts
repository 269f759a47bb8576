const HOSTS = {
  zoom: /(^|\.)zoom\.us$/,
  google_meet: /^meet\.google\.com$/,
  teams: /(^|\.)teams\.(microsoft|live)\.com$/,
};

/** Where a video call takes place; nothing for a link that the notetaker can't follow. */
export function meetingPlatform(link: string): string | undefined {
  if (!URL.canParse(link)) return undefined;
  const { protocol, hostname } = new URL(link);
  return protocol === "https:" ? Object.entries(HOSTS).find(([, host]) => host.test(hostname))?.[0] : undefined;
}

/** Whose players texts may embed. */
export const PLAYER_HOSTS = [
  "www.youtube.com",
  "youtube.com",
  "m.youtube.com",
  "www.youtube-nocookie.com",
  "player.vimeo.com",
  "www.dailymotion.com",
  "geo.dailymotion.com",
  "player.twitch.tv",
  "clips.twitch.tv",
  "www.tiktok.com",
  "open.spotify.com",
  "w.soundcloud.com",
  "embed.music.apple.com",
  "bandcamp.com",
  "player-widget.mixcloud.com",
  "www.mixcloud.com",
  "widget.deezer.com",
  "embed.tidal.com",
];

/**
 * A copy: hosts added later go into this set and leave PLAYER_HOSTS as it is.
 */
const hosts = new Set(PLAYER_HOSTS);

/** For the hosts that a setting names besides. */
export const allowPlayers = (more: string[]): void => more.forEach((host) => hosts.add(host));

/**
 * The whole host must match, so player.vimeo.com passes and vimeo.com does not. The address must
 * be absolute, or the URL constructor throws.
 */
export const isPlayer = (address: string): boolean => hosts.has(new URL(address).host);

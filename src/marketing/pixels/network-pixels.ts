export interface NetworkPixel {
  id: string;
  platform: string;
  pixelId: string;
}

export interface SavedPixel {
  id: string | number;
  platform: string;
  pixel_id?: string;
  pixelId?: string;
}

export const toNetworkPixel = ({ id, platform, pixel_id, pixelId }: SavedPixel): NetworkPixel => ({
  id: String(id),
  platform,
  pixelId: pixel_id ?? pixelId ?? "",
});

/** The networks, each with the call of its snippet that names the pixel. */
export const PIXEL_NETWORKS = [
  { value: "tiktok", label: "TikTok", call: /ttq\.load\(\s*["']([\w-]+)/ },
  { value: "snapchat", label: "Snapchat", call: /snaptr\(\s*["']init["']\s*,\s*["']([\w-]+)/ },
  { value: "twitter", label: "Twitter", call: /twq\(\s*["'](?:config|init)["']\s*,\s*["']([\w-]+)/ },
  { value: "reddit", label: "Reddit", call: /rdt\(\s*["']init["']\s*,\s*["']([\w-]+)/ },
  { value: "pinterest", label: "Pinterest", call: /pintrk\(\s*["']load["']\s*,\s*["']([\w-]+)/ },
  { value: "linkedin", label: "LinkedIn", call: /_linkedin_partner_id\s*=\s*["']([\w-]+)/ },
  { value: "google_ads", label: "Google Ads", call: /["'=](AW-\d+)/ },
  { value: "google_analytics", label: "Google Analytics", call: /["'=](G-[A-Z\d]+)/ },
];

/** The pixel that a pasted snippet sets up. The dashboard never runs the pasted code. */
export function detectPixel(snippet: string): Omit<NetworkPixel, "id"> | undefined {
  return PIXEL_NETWORKS.flatMap(({ value: platform, call }) => {
    const pixelId = call.exec(snippet)?.[1];
    return pixelId ? { platform, pixelId } : [];
  })[0];
}

import { useAddressTab } from "@/kit/tabs/useAddressTab";

/** The ways to look at what is planned. `SocialLayout` offers them beside the published posts. */
export const PUBLISH_TABS = ["plan", "queue", "calendar"] as const;

const TABS = PUBLISH_TABS.map((value) => ({ value }));

export const usePublishTab = () => useAddressTab(TABS, undefined, undefined, "queue")[0]!;

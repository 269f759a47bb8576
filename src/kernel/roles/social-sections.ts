import type { IconName } from "@/kit/icons/Icon";

export const SOCIAL_SECTIONS = [
  "overview",
  "assistant",
  "work",
  "inbox",
  "comments",
  "activity",
  "publish",
  "campaigns",
  "templates",
  "workflows",
  "audiences",
  "analytics",
  "event-report",
  "voice",
  "posts",
  "graph",
  "fans",
  "accounts",
  "series",
] as const;

export type SocialSection = (typeof SOCIAL_SECTIONS)[number];

interface SocialNavGroup {
  key: string;
  navTitle: string;
  navImg: IconName;
  sections: SocialSection[];
}

export const SOCIAL_NAV_GROUPS: [SocialNavGroup, ...SocialNavGroup[]] = [
  { key: "home", navTitle: "Social Home", navImg: "messaging", sections: ["overview"] },
  { key: "assistant", navTitle: "Social Assistant", navImg: "intelligence", sections: ["assistant"] },
  { key: "inbox", navTitle: "Social Inbox", navImg: "support", sections: ["work", "inbox", "comments"] },
  { key: "content", navTitle: "Social Content", navImg: "edit", sections: ["publish", "posts"] },
  { key: "fans", navTitle: "Social Fans", navImg: "customer", sections: ["fans", "audiences", "graph"] },
  {
    key: "outreach",
    navTitle: "Social Outreach",
    navImg: "promotions",
    sections: ["campaigns", "workflows", "templates"],
  },
  {
    key: "insights",
    navTitle: "Social Insights",
    navImg: "performance",
    sections: ["analytics", "voice", "event-report"],
  },
  { key: "accounts", navTitle: "Social Accounts", navImg: "link", sections: ["accounts"] },
];

const SECTIONS_BY_ROLE = {
  owner: SOCIAL_SECTIONS,
  admin: SOCIAL_SECTIONS,
  support: ["work", "inbox", "comments", "activity", "event-report", "voice", "assistant"],
  curator: ["work", "comments", "activity", "publish", "event-report", "voice", "assistant"],
  promoter: ["work", "event-report", "voice", "fans"],
  stats: ["work", "event-report", "voice", "fans"],
  limited_stats: ["fans"],
} satisfies Record<string, readonly SocialSection[]>;

export type SocialRole = keyof typeof SECTIONS_BY_ROLE;

type Text = string | null | undefined;

export const isSocialSection = (text: Text): text is SocialSection => SOCIAL_SECTIONS.some((each) => each === text);

export const isSocialRole = (text: Text): text is SocialRole => !!text && Object.hasOwn(SECTIONS_BY_ROLE, text);

interface SocialStanding {
  isAdminOrOwner: boolean;
  hasSocialAccess?: boolean;
  socialRole?: Text;
}

export const hasSocialOperationalRole = ({ isAdminOrOwner, hasSocialAccess, socialRole }: SocialStanding): boolean =>
  isAdminOrOwner || (!!hasSocialAccess && isSocialRole(socialRole));

/** Those who answer fans. */
export const isSocialResponderRole = (role: Text, isStaff = false): boolean =>
  isStaff || ["owner", "admin", "support", "curator"].includes(role ?? "");

export function socialSectionsForRole(role: Text, isStaff = false): readonly SocialSection[] {
  if (isStaff) return SOCIAL_SECTIONS;
  return isSocialRole(role) ? SECTIONS_BY_ROLE[role] : [];
}

export const socialNavGroupForSection = (section: string): SocialNavGroup =>
  SOCIAL_NAV_GROUPS.find((group) => group.sections.some((each) => each === section)) ?? SOCIAL_NAV_GROUPS[0];

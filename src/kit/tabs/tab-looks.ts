const strip = "tw:relative tw:flex tw:min-w-0 tw:gap-1 tw:overflow-x-auto tw:[scrollbar-width:none]";
const tab =
  "tw:shrink-0 tw:px-3 tw:text-sm tw:font-medium tw:whitespace-nowrap tw:text-ink-soft tw:transition-colors tw:-outline-offset-2 tw:hover:text-ink";

/** The sections of a page stand on a line; the states of one list are pills. So the two can stand under each other. */
export const TAB_LOOKS = {
  sections: {
    strip: `${strip} tw:shadow-[inset_0_-1px_var(--tw-color-line)]`,
    tab: `${tab} tw:h-9 tw:content-center tw:border-b-2 tw:border-transparent tw:pointer-coarse:h-11`,
    chosen: "tw:border-ink tw:text-ink",
  },
  states: {
    strip: `${strip} tw:pointer-coarse:-my-1.5 tw:pointer-coarse:py-1.5`,
    tab: `${tab} tw:touch-area tw:h-8 tw:rounded-control tw:hover:bg-ink/4`,
    chosen: "tw:bg-ink/8 tw:text-ink tw:hover:bg-ink/8",
  },
};

export type TabVariant = keyof typeof TAB_LOOKS;

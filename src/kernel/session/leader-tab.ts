/**
 * Whether this tab leads: of those that open together, the one in sight does at once the work which the others needn't
 * repeat.
 */
export const isLeaderTab = (): boolean => !document.hidden;

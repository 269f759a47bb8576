// The boot page may have asked already, with a copy of this module.
const tab: typeof globalThis & { __ksrLeads?: Promise<boolean> } = globalThis;

/** Whether this tab leads: the one that does the work which the others needn't repeat. */
export function isLeaderTab(): Promise<boolean> {
  tab.__ksrLeads ??= new Promise((answer) => {
    if (!navigator.locks) return answer(true);
    void navigator.locks.request("ksr-leader-tab", { ifAvailable: true }, (lock) => {
      answer(lock !== null);
      // The leader holds the lock until its page goes away; another tab asks again later.
      if (lock) return new Promise(() => {});
      tab.__ksrLeads = undefined;
    });
  });
  return tab.__ksrLeads;
}

let asked: Promise<boolean> | undefined;

/** Whether this tab leads: the one that does the work which the others needn't repeat. */
export function isLeaderTab(): Promise<boolean> {
  asked ??= new Promise((answer) => {
    if (!navigator.locks) return answer(true);
    void navigator.locks.request("ksr-leader-tab", { ifAvailable: true }, (lock) => {
      answer(lock !== null);
      // The leader holds the lock until its page goes away; another tab asks again later.
      if (lock) return new Promise(() => {});
      asked = undefined;
    });
  });
  return asked;
}

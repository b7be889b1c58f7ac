/** Does the work as if it were that time. The clock goes on by a second at each look, so that all has its order. */
export function atTime<T>(time: Date, work: () => T): T {
  const RealDate = globalThis.Date;
  let now = time.getTime();
  const tick = () => {
    now += 1000;
    return now;
  };
  globalThis.Date = new Proxy(RealDate, {
    construct: (_, given: unknown[]) => Reflect.construct(RealDate, given.length > 0 ? given : [tick()]),
    get: (_, name) => (name === "now" ? tick : Reflect.get(RealDate, name)),
  });
  try {
    return work();
  } finally {
    globalThis.Date = RealDate;
  }
}

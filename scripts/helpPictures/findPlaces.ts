interface Box {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/**
 * Runs in the page: gives the centre of each control's marker, in percent of the picture. It sits on a corner of its
 * control, where it hides the least of texts, icons and other markers.
 */
export function findPlaces({ frame, targets }: { frame: Box; targets: readonly (Element | null)[] }): number[][] {
  // The guide shows no picture wider than about this on a phone, and its markers are 25 wide.
  const size = 25 * Math.max(1, frame.width / 360);
  const taken: Box[] = [];
  /** What lies under a dialog doesn't count. */
  const take = (element: Element, boxes: Iterable<DOMRect>) => {
    for (const box of boxes) {
      const top = document.elementFromPoint(box.x + box.width / 2, box.y + box.height / 2);
      if (top?.contains(element) || element.contains(top)) taken.push(box);
    }
  };
  const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT);
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const range = document.createRange();
    if (node instanceof Text && node.data.trim()) {
      range.selectNodeContents(node);
      take(node.parentElement!, range.getClientRects());
    } else if (node instanceof SVGSVGElement) take(node, [node.getBoundingClientRect()]);
  }
  const overlap = (a: Box, b: Box) =>
    Math.max(0, Math.min(a.x + a.width, b.x + b.width) - Math.max(a.x, b.x)) *
    Math.max(0, Math.min(a.y + a.height, b.y + b.height) - Math.max(a.y, b.y));
  const within = (place: number, start: number, length: number) =>
    Math.min(Math.max(place, start + size / 2), start + length - size / 2);

  return targets.map((target) => {
    const { left, right, top, bottom } = target!.getBoundingClientRect();
    const places = [
      [right, top],
      [left, top],
      [right, bottom],
      [left, bottom],
      // Beside a text that is all there is of its control.
      [left - size / 2, (top + bottom) / 2],
      [right + size / 2, (top + bottom) / 2],
    ].map(([x, y]) => {
      const marker = {
        x: within(x!, frame.x, frame.width) - size / 2,
        y: within(y!, frame.y, frame.height) - size / 2,
        width: size,
        height: size,
      };
      return { marker, hidden: taken.reduce((sum, box) => sum + overlap(marker, box), 0) };
    });
    const { marker } = places.reduce((best, place) => (place.hidden < best.hidden - size ** 2 / 15 ? place : best));
    // Two markers on each other would be worse than any text.
    for (let weight = 0; weight < 10; weight += 1) taken.push(marker);
    const percent = (place: number, start: number, length: number) =>
      Math.round(((place + size / 2 - start) / length) * 10_000) / 100;
    return [percent(marker.x, frame.x, frame.width), percent(marker.y, frame.y, frame.height)];
  });
}

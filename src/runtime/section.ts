/**
 * Which names of the view each part of a template reads. A letter typed into a field renews only some of the names, and
 * the parts that read none of those stay as they were drawn.
 */
import type { Draw } from './drawn';

/** The template's draw that is going on. */
export interface Pass {
  /** Absent when the whole view is new. */
  changed?: readonly string[] | undefined;
}

export class Section {
  readonly #names = new Set<string>();

  constructor(
    private readonly pass: Pass,
    private readonly outer?: Section,
  ) {}

  inner(): Section {
    return new Section(this.pass, this);
  }

  /** Told as the template is made ready, so a block that has never shown reads nothing but its condition. */
  reads(name: string): void {
    if (this.#names.has(name)) return;
    this.#names.add(name);
    this.outer?.reads(name);
  }

  /** The same draw, left out where it could only answer what it did before. */
  spared(draw: Draw): Draw {
    const isRead = (name: string) => this.#names.has(name);
    return (scope, key, last) =>
      last !== undefined && this.pass.changed?.some(isRead) === false ? last : draw(scope, key, last);
  }
}

/** Keeps the paths of files, and knows the contents of every folder. */
export class Tree {
  private readonly folders = new Map<string, Set<string>>([['', new Set()]]);
  private readonly files = new Set<string>();

  add(path: string): void {
    if (this.files.has(path)) return;
    this.files.add(path);
    for (let rest = path; rest;) {
      const cut = rest.lastIndexOf('/');
      const folder = cut < 0 ? '' : rest.slice(0, cut);
      const known = this.folders.get(folder);
      if (known) {
        known.add(rest.slice(cut + 1));
        return;
      }
      this.folders.set(folder, new Set([rest.slice(cut + 1)]));
      rest = folder;
    }
  }

  remove(path: string): void {
    if (!this.files.delete(path)) return;
    for (let rest = path; rest;) {
      const cut = rest.lastIndexOf('/');
      const folder = cut < 0 ? '' : rest.slice(0, cut);
      const known = this.folders.get(folder)!;
      known.delete(rest.slice(cut + 1));
      if (known.size || !folder) return;
      this.folders.delete(folder);
      rest = folder;
    }
  }

  kind(path: string): 'file' | 'folder' | 'none' {
    return this.files.has(path) ? 'file' : this.folders.has(path) ? 'folder' : 'none';
  }

  /** The names of everything in the folder; null when there is no such folder. */
  list(folder: string): string[] | null {
    const known = this.folders.get(folder);
    return known ? [...known] : null;
  }

  /** All files in a folder and its subfolders; if the path is a file, only that file. */
  below(path: string): string[] {
    if (this.files.has(path)) return [path];
    return (this.list(path) ?? []).flatMap((name) => this.below(path ? `${path}/${name}` : name));
  }
}

import { usePage } from '@/app/page'
import { exact } from '@/common/values/numbers'
import { readAhRatings, readBrands, readGoodsTypes, readModels } from './calls'
import { formChoice, scanFormChoice, typeToAdd } from './handOvers'
import { noChoice, textOf, type Attribute, type IntakeChoice } from './records'

/** A row of a picker, and what a tap on it writes into the form's choice. */
interface CatalogueEntry {
  name: string
  writes: Partial<IntakeChoice>
}

type Catalogue = (keyword: string, chosen: IntakeChoice) => Promise<Partial<IntakeChoice>[]>

/** Types and models narrow each other. */
const catalogues: Record<Attribute, Catalogue> = {
  type: async (typeName, { modelId }) =>
    (await readGoodsTypes({ typeName, modelId })).map(row => ({
      type: textOf(row.typeName),
      typeId: textOf(row.typeId),
    })),
  brand: async keyword =>
    (await readBrands(keyword)).map(row => ({
      brand: textOf(row.brandName),
      brandId: textOf(row.brandId),
      brandImgId: textOf(row.brandImgId),
    })),
  model: async (keyword, { typeId }) =>
    (await readModels(keyword, typeId)).map(row => ({ model: textOf(row.modelName), modelId: textOf(row.modelId) })),
  Ah: async keyword =>
    (await readAhRatings(keyword)).map(row => ({
      Ah: textOf(row.ahName),
      goodsJb: exact(row.ahJbs).gt(0) ? textOf(row.ahJbs) : '',
    })),
}

/** A picker's list and its tap. The query of each opening tells for whom it picks. */
export function usePicker(attribute: Attribute) {
  const { query, onShow, leave } = usePage<{ addType: string; scanParms: string }>()
  const addsLine = attribute === 'type' && query.addType !== undefined
  const target = attribute !== 'brand' && query.scanParms !== undefined ? scanFormChoice : formChoice
  const chosen = () => (addsLine ? noChoice : (target.get() ?? noChoice))

  if (attribute === 'type') onShow(typeToAdd.clear)

  return {
    async load(keyword: string): Promise<CatalogueEntry[]> {
      const rows = await catalogues[attribute](keyword, chosen())
      return rows.map(writes => ({ name: textOf(writes[attribute]), writes }))
    },
    isCurrent: ({ name }: CatalogueEntry) => name === chosen()[attribute],
    selected({ name, writes }: CatalogueEntry) {
      if (addsLine) typeToAdd.set(name)
      else target.set({ ...chosen(), ...writes })
      leave()
    },
  }
}

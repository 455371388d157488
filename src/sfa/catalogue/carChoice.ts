import { computed, toRefs, watch } from 'vue'
import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { listIn } from '@/common/requests/reply'
import { brandIndex } from './brands'
import { findModels, readBrands, readEngines, readMakers, type Car, type CarModel, type Engine } from './calls'

/** The way from a brand over maker, car and model to a displacement and year. */
export function useCarChoice() {
  const car = useKept('car', { cm_brand: '', cm_factory: '', cm_model: '' })
  const { engine, brandId, models, searched } = toRefs(
    useKept('car search', {
      engine: undefined as Engine | undefined,
      /** The place in the index at which the brand was tapped. */
      brandId: '',
      /** The models of a car that has several, until one is chosen. */
      models: [] as string[],
      searched: '',
    }),
  )

  const brands = usePagedList({ whole: true, load: async () => brandIndex(await readBrands()) })
  const makers = usePagedList({ whole: true, lazy: true, question: () => car.cm_brand, load: readMakers })
  const engines = usePagedList({ whole: true, lazy: true, question: () => ({ ...car }), load: readEngines })
  const matches = usePagedList({
    whole: true,
    lazy: true,
    filters: searched,
    load: async (text: string): Promise<CarModel[]> => (text ? findModels(text) : []),
  })
  watch(searched, () => matches.restartKeepingRows())
  // After a reload the next step stands there again.
  if (searched.value) void matches.restart()
  if (car.cm_brand) void makers.restart()
  if (car.cm_model && !models.value.length) void engines.restart()

  function undoEngine() {
    engine.value = undefined
  }
  function undoModel() {
    undoEngine()
    car.cm_factory = car.cm_model = ''
    models.value = []
  }
  function undoBrand() {
    undoModel()
    car.cm_brand = brandId.value = ''
  }

  function chooseBrand(name: string, id = '') {
    undoModel()
    car.cm_brand = name
    brandId.value = id
    void makers.restart()
  }

  function chooseModel(model: string) {
    car.cm_model = model
    models.value = []
    void engines.restart()
  }

  function chooseCar(maker: string, { cm_car, cm_models }: Car) {
    const own = listIn(cm_models)
    car.cm_factory = maker
    if (own.length < 2) return chooseModel(own[0] ?? cm_car)
    car.cm_model = cm_car
    models.value = own
  }

  function chooseMatch({ cm_brand, cm_factory, cm_model }: CarModel) {
    chooseBrand(cm_brand)
    car.cm_factory = cm_factory
    chooseModel(cm_model)
  }

  return {
    car,
    engine,
    brandId,
    models,
    searched,
    brands,
    makers,
    engines,
    matches,
    /** The whole car, once every step is made. */
    target: computed(
      () =>
        engine.value && {
          ...car,
          cm_displacement: engine.value.cm_displacement,
          cm_model_year: engine.value.cm_model_year,
        },
    ),
    chooseBrand,
    chooseCar,
    chooseModel,
    chooseMatch,
    chooseEngine: (chosen: Engine) => void (engine.value = chosen),
    undoEngine,
    undoModel,
    undoBrand,
  }
}

export type CarChoice = ReturnType<typeof useCarChoice>

export const engineText = ({ cm_displacement, cm_model_year }: Engine) => `${cm_displacement} ${cm_model_year}`
